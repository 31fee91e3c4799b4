using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Folders, versions and download addresses of the content update.</summary>
public static class VersionConst
{
    public const string VersionFileName = "LastBuildVersion.txt";
    public const string CustomSeverUrlFileName = "AssetBundleServerURL.bytes";
    public const string PatchInfoFileName = "PatchInfo.json";
    public const string LuaHotfixName = "LuaHotfix.lua";
    public const string AppConfigFileName = "AppConfig.json";
    public const string RawFileRecordName = "rawFileRecords.txt";

    const string LocalhostUrl = "http://127.0.0.1:7888/";

    static AppConfig? appConfig;

    /// <summary>Version of the installed package, or null if it was not read yet.</summary>
    static AppVersion? releasedVersion;
    static string hotFixUrl = "";
    static string? backdoorRootUrl;

    public static bool UseDevelopCdn;

    static VersionConst() => App.RunEnded += static () =>
    {
        Forget();
        backdoorRootUrl = null;
    };

    /// <summary>Root folder of all files that the update writes.</summary>
    public static string PatchCacheRoot => $"{App.PersistentDataPath}/{GameConst.OsDir}";

    /// <summary>Folder with the unpacked patches. Its files are used instead of those in the package.</summary>
    public static string PatchResourceRoot => PatchCacheRoot + "/Resources";

    /// <summary>Folder in which downloaded archives are stored until they are unpacked.</summary>
    public static string PatchTmpRoot => PatchCacheRoot + "/Tmp";

    public static string PatchedVersionPath => $"{PatchCacheRoot}/{VersionFileName}";
    public static string StreamingPath => App.DataPath + "!assets";
    public static string StreamingVersionPath => $"{StreamingPath}/{GameConst.OsDir}";
    public static string ReleasedRawFileRecordStreamingPath => $"{StreamingVersionPath}/{RawFileRecordName}";
    public static string ReleasedRawFileRecordResourcePath => $"{GameConst.GameResourceRootDir}/{RawFileRecordName}";
    public static string ReleasedVersionPath => $"{GameConst.GameResourceRootDir}/{VersionFileName}";

    public static AppConfig AppConfig => appConfig ??= AppConfig.LoadAppConfig();

    /// <summary>
    /// Address of the server that provides the remote configurations and the Lua hot fixes. By default, it is read from the built-in text
    /// asset "BackdoorRootUrl".
    /// </summary>
    public static string BackdoorRootUrl
    {
        get => backdoorRootUrl ??= BuiltIn.Load<TextAsset>("BackdoorRootUrl")?.Text.Trim() ?? "http://127.0.0.1:8080";
        set => backdoorRootUrl = value;
    }

    /// <summary>Address of the game server, from the remote configuration.</summary>
    public static string BackdoorServerUrl { get; set; } = "";
    public static int BackdoorServerPort { get; set; }

    public static string PatchInfoUrl { get; set; } = "";

    public static string VersionBackdoorUrl => $"{BackdoorRootUrl}/{GameConst.OsDir}{AppConfig.BackdoorMode}.json";
    public static string LuaHotfixUrl => $"{BackdoorRootUrl}/{GameConst.OsDir}LuaHotFix/{AppConfig.BackdoorMode}/{LuaHotfixName}";
    public static string VersionPatchInfoUrl => $"{HotFixUrl}/{GameConst.OsDir}/{PatchInfoFileName}";

    /// <summary>Version of the installed package. The package is read only once.</summary>
    public static AppVersion ReleasedAppVersion => releasedVersion ??= ReadReleasedVersion();

    /// <summary>Version that earlier updates have reached, or 0.0.0.0 if there is none or its file cannot be read.</summary>
    public static AppVersion PatchedVersion
    {
        get
        {
            try
            {
                if (File.Exists(PatchedVersionPath)) return Json.Read<AppVersion>(File.ReadAllText(PatchedVersionPath));
            }
            catch (Exception) { DebugUtil.LogE("load patched version info error"); }
            return AppVersion.InitVersion;
        }
    }

    /// <summary>The version of the content that the game uses: that of the package, or the higher one that patches have reached.</summary>
    public static AppVersion CurrentAppVersion
    {
        get
        {
            var patchedVersion = PatchedVersion;
            return patchedVersion > ReleasedAppVersion ? patchedVersion : ReleasedAppVersion;
        }
    }

    /// <summary>
    /// Root address of the patch archives. Setting it also switches the update on, or off if the package has no build channel.
    /// </summary>
    public static string HotFixUrl
    {
        get
        {
            if (VersionUpdateConfig.Mode == VersionUpdateMode.Disable) return "";
            if (hotFixUrl == "") hotFixUrl = FileUtils.RemoveLastSeparator(FindHotFixUrl());
            return hotFixUrl;
        }
        set
        {
            VersionUpdateConfig.Mode = AppConfig.EnableBackdoor() ? VersionUpdateMode.CustomServer : VersionUpdateMode.Disable;
            hotFixUrl = FileUtils.RemoveLastSeparator(value);
        }
    }

    /// <summary>Returns true when updates are switched on, so that the game looks for new content before it starts.</summary>
    public static bool NeedVersionUpdate() => AppConfig.EnableBackdoor() && VersionUpdateConfig.Mode != VersionUpdateMode.Disable;

    /// <summary>Returns the address of the folder with the patches of a version. All revisions of the version share this folder.</summary>
    public static string GetPatchUrl(AppVersion version) => $"{HotFixUrl}/{GameConst.OsDir}/{version.GetVersionString()}";

    /// <summary>Discards all values that were read, so that the next use reads them again as in a new process.</summary>
    internal static void Forget()
    {
        appConfig = null;
        releasedVersion = null;
        hotFixUrl = "";
        BackdoorServerUrl = "";
        PatchInfoUrl = "";
        BackdoorServerPort = 0;
        // Reset the mode to its initial value, as in a new process.
        VersionUpdateConfig.Mode = VersionUpdateMode.CustomServer;
    }

    /// <summary>Returns the address of the patch archives from the patch folder or, if there is none, from the package.</summary>
    static string FindHotFixUrl()
    {
        if (VersionUpdateConfig.Mode == VersionUpdateMode.LocalhostServer) return LocalhostUrl;
        var patchedFile = $"{PatchResourceRoot}/{CustomSeverUrlFileName}";
        var patchedUrl = File.Exists(patchedFile) ? File.ReadAllText(patchedFile) : "";
        if (patchedUrl != "") return patchedUrl;
        return BuiltIn.Load<TextAsset>(FileUtils.EraseExtension(CustomSeverUrlFileName))?.Text ?? "";
    }

    /// <summary>Reads the version of the installed package. Returns 0.0.0.0 if it is missing or unreadable.</summary>
    static AppVersion ReadReleasedVersion()
    {
        try
        {
            if (BuiltIn.Load<TextAsset>(FileUtils.EraseExtension(VersionFileName))?.Text is not { } text) return AppVersion.InitVersion;
            var version = new AppVersion(text);
            DebugUtil.LogI("_currentAppVersion:" + version);
            return version;
        }
        catch (Exception)
        {
            DebugUtil.LogE("load relesed version info error!!");
            return AppVersion.InitVersion;
        }
    }
}
