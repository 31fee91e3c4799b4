namespace Trelm.Content;

/// <summary>The remote configuration of a build channel.</summary>
public sealed class BackdoorInfo
{
    static readonly long LastSecond = DateTimeOffset.MaxValue.ToUnixTimeSeconds();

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

    /// <summary>Unix time in seconds before which the game is not open.</summary>
    public long ServerOpenTime;

    public string LastestVersion = "";

    /// <summary>Where a newer package is to be had.</summary>
    public string PackageUrl = "";

    public string AndroidObbUrl = "";
    public string AndroidObbMd5 = "";
    public bool EnableStackTrace;

    /// <summary>A negative mask keeps the log level.</summary>
    public int LogMask = -1;

    /// <summary>SHA-256 of the script hot fix in lower-case hexadecimal; without it no hot fix runs.</summary>
    public string LuaHotfixSha256 = "";

    /// <summary>In seconds, also where the configuration was written in milliseconds: those would be thousands of years.</summary>
    public long GetServerOpenTime() => ServerOpenTime <= LastSecond ? ServerOpenTime : Math.Min(ServerOpenTime / 1000, LastSecond);

    public string GetLastestVersion() => LastestVersion;
    public string GetPackageUrl() => PackageUrl;
}
