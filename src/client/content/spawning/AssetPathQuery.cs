using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Turns resource ids and relative paths into asset paths.</summary>
public static class AssetPathQuery
{
    static AssetPathQuery() => App.RunEnded += static () => ResourceProxies = null;

    /// <summary>Looks a resource id up in the configuration that the scripts fill; set by whoever keeps that.</summary>
    public static Func<string, GameResourceProxy?>? ResourceProxies { get; set; }

    public static GameResourceProxy? GetResourceProxy(string resId) => ResourceProxies?.Invoke(resId);
    public static string? GetAssetFullPathForResID(string resId) => GetResourceProxy(resId)?.resPath;
    public static string GetHotfixFileFullpath(string? relativePath) => GameConst.GameHotfixRelativeRootDir + relativePath;
}
