namespace Trelm.Content;

/// <summary>
/// The remote configuration of a build channel: addresses of servers and patches, and settings. Each update downloads it first.
/// </summary>
public sealed class BackdoorInfo
{
    /// <summary>The latest date that can be represented, in Unix seconds.</summary>
    static readonly long MaxUnixSeconds = DateTimeOffset.MaxValue.ToUnixTimeSeconds();

    public string ServerAddr = "";
    public int ServerPort;

    /// <summary>Root address of the patch archives.</summary>
    public string HotFixUrl = "";

    /// <summary>Address of the patch list.</summary>
    public string PatchInfoUrl = "";

    public int ImGameId;
    public string ImServerEnvId = "";
    public string ImLanguage = "";
    public string ImChannelId = "";

    /// <summary>Unix time in seconds at which the game opens. Players cannot enter earlier.</summary>
    public long ServerOpenTime;

    public string LastestVersion = "";

    /// <summary>Address from which players get a newer package.</summary>
    public string PackageUrl = "";

    public string AndroidObbUrl = "";
    public string AndroidObbMd5 = "";

    /// <summary>True when errors can pop up on the screen.</summary>
    public bool EnableStackTrace;

    /// <summary>
    /// The kinds of messages to log, as the sum of <see cref="DebugUtil.LogLevel"/> flags. A negative value keeps the current setting.
    /// </summary>
    public int LogMask = -1;

    /// <summary>SHA-256 hash of the Lua hot fix, in lower-case hexadecimal digits. If it is empty, no hot fix runs.</summary>
    public string LuaHotfixSha256 = "";

    /// <summary>
    /// Returns the time at which the game opens, in Unix seconds. Some configurations contain milliseconds instead, which are recognised by
    /// their size and converted.
    /// </summary>
    public long GetServerOpenTime()
    {
        var isInSeconds = ServerOpenTime <= MaxUnixSeconds;
        return isInSeconds ? ServerOpenTime : Math.Min(ServerOpenTime / 1000, MaxUnixSeconds);
    }

    public string GetLastestVersion() => LastestVersion;
    public string GetPackageUrl() => PackageUrl;
}
