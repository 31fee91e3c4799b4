using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Converts resource ids and relative paths into asset paths.</summary>
public static class AssetPathQuery
{
    static AssetPathQuery() => App.RunEnded += static () => ResourceProxies = null;

    /// <summary>
    /// Finds the description of a resource by its ID. The scripts provide these descriptions, and the class that stores them sets this
    /// function.
    /// </summary>
    public static Func<string, GameResourceProxy?>? ResourceProxies { get; set; }

    public static GameResourceProxy? GetResourceProxy(string resId) => ResourceProxies?.Invoke(resId);
    public static string? GetAssetFullPathForResID(string resId) => GetResourceProxy(resId)?.resPath;
    public static string GetHotfixFileFullpath(string? relativePath) => GameConst.GameHotfixRelativeRootDir + relativePath;
}
