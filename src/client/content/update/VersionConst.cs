using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Where patched content lies, which version is reached, and the addresses of everything the update fetches.</summary>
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
    static AppVersion? releasedVersion;
    static string hotFixUrl = "";
    static string? backdoorRootUrl;

    public static bool UseDevelopCdn;

    static VersionConst() => App.RunEnded += static () =>
    {
        Forget();
        backdoorRootUrl = null;
    };

    /// <summary>Root of everything that the update writes.</summary>
    public static string PatchCacheRoot => $"{App.PersistentDataPath}/{GameConst.OsDir}";

    /// <summary>Patches are unpacked here; files found here come before installed ones.</summary>
    public static string PatchResourceRoot => PatchCacheRoot + "/Resources";

    /// <summary>Downloaded archives wait here for their unpacking.</summary>
    public static string PatchTmpRoot => PatchCacheRoot + "/Tmp";

    public static string PatchedVersionPath => $"{PatchCacheRoot}/{VersionFileName}";
    public static string StreamingPath => App.DataPath + "!assets";
    public static string StreamingVersionPath => $"{StreamingPath}/{GameConst.OsDir}";
    public static string ReleasedRawFileRecordStreamingPath => $"{StreamingVersionPath}/{RawFileRecordName}";
    public static string ReleasedRawFileRecordResourcePath => $"{GameConst.GameResourceRootDir}/{RawFileRecordName}";
    public static string ReleasedVersionPath => $"{GameConst.GameResourceRootDir}/{VersionFileName}";

    public static AppConfig AppConfig => appConfig ??= AppConfig.LoadAppConfig();

    /// <summary>Address of the service that holds the remote configurations and script hot fixes; the build puts it into the package as a text.</summary>
    public static string BackdoorRootUrl
    {
        get => backdoorRootUrl ??= BuiltIn.Load<TextAsset>("BackdoorRootUrl")?.Text.Trim() ?? "http://127.0.0.1:8080";
        set => backdoorRootUrl = value;
    }

    /// <summary>The game server as the remote configuration names it.</summary>
    public static string BackdoorServerUrl { get; set; } = "";
    public static int BackdoorServerPort { get; set; }

    public static string PatchInfoUrl { get; set; } = "";

    public static string VersionBackdoorUrl => $"{BackdoorRootUrl}/{GameConst.OsDir}{AppConfig.BackdoorMode}.json";
    public static string LuaHotfixUrl => $"{BackdoorRootUrl}/{GameConst.OsDir}LuaHotFix/{AppConfig.BackdoorMode}/{LuaHotfixName}";
    public static string VersionPatchInfoUrl => $"{HotFixUrl}/{GameConst.OsDir}/{PatchInfoFileName}";

    /// <summary>The version of the installed package, read once a run.</summary>
    public static AppVersion ReleasedAppVersion => releasedVersion ??= ReadReleasedVersion();

    /// <summary>The patch level that earlier updates reached.</summary>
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

    public static AppVersion CurrentAppVersion => PatchedVersion is var patched && patched > ReleasedAppVersion ? patched : ReleasedAppVersion;

    /// <summary>Root address of the patch archives.</summary>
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

    public static bool NeedVersionUpdate() => AppConfig.EnableBackdoor() && VersionUpdateConfig.Mode != VersionUpdateMode.Disable;

    /// <summary>All revisions of a version share one folder.</summary>
    public static string GetPatchUrl(AppVersion version) => $"{HotFixUrl}/{GameConst.OsDir}/{version.GetVersionString()}";

    /// <summary>Makes the next use read everything again, as a new process would.</summary>
    internal static void Forget()
    {
        appConfig = null;
        releasedVersion = null;
        hotFixUrl = BackdoorServerUrl = PatchInfoUrl = "";
        BackdoorServerPort = 0;
        VersionUpdateConfig.Mode = VersionUpdateMode.CustomServer;
    }

    static string FindHotFixUrl()
    {
        if (VersionUpdateConfig.Mode == VersionUpdateMode.LocalhostServer) return LocalhostUrl;
        var patched = $"{PatchResourceRoot}/{CustomSeverUrlFileName}";
        var url = File.Exists(patched) ? File.ReadAllText(patched) : "";
        return url != "" ? url : BuiltIn.Load<TextAsset>(FileUtils.EraseExtension(CustomSeverUrlFileName))?.Text ?? "";
    }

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
