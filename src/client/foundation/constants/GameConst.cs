namespace Trelm.Foundation;

/// <summary>Names of platforms and the roots of the content.</summary>
public static class GameConst
{
    /// <summary>The folder name in every content path and address, on the desktop too.</summary>
    public const string OsDir = "Android";

    public const string GameHotfixRelativeRootDir = "Assets/Trelm/HotFixResources/";
    public const string GameDataRelativeRootDir = "Assets/Trelm/Data/";
    public const string GameScenesRelativeRootDir = "Assets/Trelm/Scenes/";
    public const string GameResourceRelativeRootDir = "Assets/Trelm/Resources/";

    public static string GameResourceRootDir => App.DataPath + "/Trelm/Resources";

    public static string? GetPlatformName() => GetPlatformForAssetBundles(App.Platform);

    /// <summary>Null for a platform without bundles of its own.</summary>
    public static string? GetPlatformForAssetBundles(RuntimePlatform platform) => platform switch
    {
        RuntimePlatform.MacOs => "OSX",
        RuntimePlatform.Windows => "Windows",
        RuntimePlatform.IPhone => "iOS",
        RuntimePlatform.Android => "Android",
        RuntimePlatform.WebGl => "WebGL",
        _ => null,
    };
}
