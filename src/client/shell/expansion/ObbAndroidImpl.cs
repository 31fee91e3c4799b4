namespace Trelm.Shell;

/// <summary>Finds the package's expansion file (OBB) on an Android device.</summary>
public static class ObbAndroidImpl
{
    public const string Environment_MediaMounted = "mounted";

    /// <summary>The folder of the expansion files, or null until it is first needed.</summary>
    static string? m_ExpansionFilePath;

    static ObbAndroidImpl() => App.RunEnded += static () => System = null;

    /// <summary>The functions of the device. An Android build sets them at its start; elsewhere they are null.</summary>
    public static IAndroidSystem? System
    {
        get;
        set
        {
            field = value;
            m_ExpansionFilePath = null;
        }
    }

    /// <summary>Returns the folder of the expansion files, or null when no storage is mounted.</summary>
    public static string? GetExpansionFilePath()
    {
        if (System is not { } system) return null;
        if (system.ExternalStorageState != Environment_MediaMounted)
        {
            Log.Info("getExternalStorageState:" + system.ExternalStorageState);
            m_ExpansionFilePath = null;
            return null;
        }
        return m_ExpansionFilePath ??= $"{system.ExternalStorageDirectory}/Android/obb/{system.PackageName}";
    }

    public static string? GetMainOBBPath() => GetPath("main");
    public static string? GetPatchOBBPath() => GetPath("patch");
    public static bool IsMainOBBExists() => File.Exists(GetMainOBBPath());
    public static void CheckObbPermission() => System?.CheckObbPermission();
    public static void DoRestart() => System?.DoRestart();

    public static void DoActivityRestart()
    {
        Log.Info("DoActivityRestart2");
        System?.LaunchDummyActivity();
    }

    /// <summary>Returns the path of the expansion file for the installed version, or null without storage.</summary>
    /// <param name="kind">"main" or "patch", the two kinds of expansion files.</param>
    static string? GetPath(string kind) =>
        GetExpansionFilePath() is { } folder ? $"{folder}/{kind}.{System!.VersionCode}.{System.PackageName}.obb" : null;
}
