namespace Trelm.Foundation;

/// <summary>Names of the platforms, and root folders of the content.</summary>
public static class GameConst
{
    /// <summary>Name of the platform folder in all paths and addresses of the content. It is the same on the desktop.</summary>
    public const string OsDir = "Android";

    public const string GameHotfixRelativeRootDir = "Assets/Trelm/HotFixResources/";
    public const string GameDataRelativeRootDir = "Assets/Trelm/Data/";
    public const string GameScenesRelativeRootDir = "Assets/Trelm/Scenes/";
    public const string GameResourceRelativeRootDir = "Assets/Trelm/Resources/";

    public static string GameResourceRootDir => App.DataPath + "/Trelm/Resources";

    public static string? GetPlatformName() => GetPlatformForAssetBundles(App.Platform);

    /// <summary>Returns the platform's name in the paths of asset bundles, or null for a platform that has no bundles of its own.</summary>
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
