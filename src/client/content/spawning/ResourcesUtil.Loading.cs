using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Loads assets and spawns scene objects for the scripts and the game code.</summary>
/// <remarks>Scripts may pass nil as a path. Like an unknown path, it leads to a log entry and the result null.</remarks>
public static partial class ResourcesUtil
{
    static ResourcesUtil() => App.RunEnded += static () => AssetLoaded = null;

    /// <summary>
    /// Receives the path and the asset when a load by <see cref="LoadAssetAsync"/> has finished. The asset is null if the load failed.
    /// </summary>
    public static Action<string, EngineObject?>? AssetLoaded { get; set; }

    [Exposed] public static GameObject? LoadGameObj(string? path) => ResourcesMgr.Instance.Load<GameObject>(path ?? "", autoRef: true);

    /// <summary>Loads a texture without adding a reference, so a caller that uses it for long has to keep it loaded itself.</summary>
    [Exposed] public static Texture? LoadTexture(string? path) => ResourcesMgr.Instance.Load<Texture>(path ?? "", autoRef: false);

    [Exposed] public static Material? LoadMaterial(string? path) => ResourcesMgr.Instance.Load<Material>(path ?? "", autoRef: true);

    [Exposed]
    public static Texture2D? LoadSprite(string? path) =>
        ResourcesMgr.Instance.Load<Texture2D>(path?.ToLowerInvariant() ?? "", autoRef: true);

    /// <summary>Loads the template of a texture atlas. Any exception is logged, and the result is then null.</summary>
    [Exposed]
    public static GameObject? LoadAtlasObj(string? path)
    {
        try { return LoadGameObj(path?.ToLowerInvariant()); }
        catch (Exception exception)
        {
            DebugUtil.LogW(exception.ToString());
            return null;
        }
    }

    [Exposed]
    public static RenderTexture? LoadRenderTexture(string? relativePath) =>
        ResourcesMgr.Instance.Load<RenderTexture>(AssetPathQuery.GetHotfixFileFullpath(relativePath).ToLowerInvariant(), autoRef: true);

    [Exposed] public static void UnloadObject(string? path) => ResourcesMgr.Instance.Unload(path ?? "");
    [Exposed] public static void UnloadObject(EngineObject? obj) => ResourcesMgr.Instance.Unload(obj);

    /// <summary>Loads an asset in the background and then calls <see cref="AssetLoaded"/>, which tells the scripts.</summary>
    [Exposed]
    public static void LoadAssetAsync(string? assetName)
    {
        var path = assetName ?? "";
        ResourcesMgr.Instance.LoadAsync<EngineObject>(path, asset =>
        {
            try { AssetLoaded?.Invoke(path, asset); }
            catch (Exception exception) { DebugUtil.LogW(exception.ToString()); }
        });
    }

    /// <summary>
    /// Loads an asset before it is needed. If nothing uses it within <see cref="ResourcesMgr.assetUnloadTime"/>, it is unloaded again.
    /// </summary>
    [Exposed] public static void WarmUpAsset(string? path) => ResourcesMgr.Instance.LoadAsync<EngineObject>(path ?? "", null);

    /// <summary>Returns true when the asset is being loaded in the background.</summary>
    [Exposed] public static bool IsLoading(string? path) => ResourcesMgr.Instance.IsLoading(path ?? "");

    [Exposed]
    public static void WarmUpAssets(string[] paths)
    {
        for (var i = paths.Length - 1; i >= 0; i--) WarmUpAsset(paths[i]);
    }

    /// <summary>Loads the template of a resource before it is needed.</summary>
    [Exposed]
    public static void WarmUpGameRes(string? resId)
    {
        if (resId is null) return;
        var path = AssetPathQuery.GetAssetFullPathForResID(resId);
        if (!string.IsNullOrEmpty(path)) WarmUpAsset(path);
    }

    /// <summary>Loads more assets in each frame. Meant for loading screens, where a low frame rate does no harm.</summary>
    [Exposed]
    public static void SetHighLoadingPriority()
    {
        LoadQueue.MillisecondsPerFrame = 4f;
        LoadQueue.BufferSize = 16;
    }

    [Exposed] public static void SetLowLoadingPriority() => LoadQueue.MillisecondsPerFrame = 2f;
}
