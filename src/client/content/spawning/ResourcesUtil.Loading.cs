using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>What scripts and game code load assets and make scene objects with.</summary>
/// <remarks>Scripts may ask for nothing: that is an asset which cannot be had, and the log says so.</remarks>
public static partial class ResourcesUtil
{
    static ResourcesUtil() => App.RunEnded += static () => AssetLoaded = null;

    /// <summary>Tells whoever asked by <see cref="LoadAssetAsync"/>.</summary>
    public static Action<string, EngineObject?>? AssetLoaded { get; set; }

    [Exposed] public static GameObject? LoadGameObj(string? path) => ResourcesMgr.Instance.Load<GameObject>(path ?? "", autoRef: true);

    /// <summary>Takes no reference: who shows the texture for long holds it by other means.</summary>
    [Exposed] public static Texture? LoadTexture(string? path) => ResourcesMgr.Instance.Load<Texture>(path ?? "", autoRef: false);

    [Exposed] public static Material? LoadMaterial(string? path) => ResourcesMgr.Instance.Load<Material>(path ?? "", autoRef: true);
    [Exposed] public static Texture2D? LoadSprite(string? path) => ResourcesMgr.Instance.Load<Texture2D>(path?.ToLowerInvariant() ?? "", autoRef: true);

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

    /// <summary>Tells the scripts when the asset is there.</summary>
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

    /// <summary>Loads ahead; what nobody takes within the unload time goes again.</summary>
    [Exposed] public static void WarmUpAsset(string? path) => ResourcesMgr.Instance.LoadAsync<EngineObject>(path ?? "", null);

    /// <summary>Whether what was asked for ahead is still on its way.</summary>
    [Exposed] public static bool IsLoading(string? path) => ResourcesMgr.Instance.IsLoading(path ?? "");

    [Exposed]
    public static void WarmUpAssets(string[] paths)
    {
        for (var i = paths.Length - 1; i >= 0; i--) WarmUpAsset(paths[i]);
    }

    [Exposed]
    public static void WarmUpGameRes(string? resId)
    {
        if (resId is not null && AssetPathQuery.GetAssetFullPathForResID(resId) is { Length: > 0 } path) WarmUpAsset(path);
    }

    /// <summary>For loading screens, where the picture may wait.</summary>
    [Exposed]
    public static void SetHighLoadingPriority()
    {
        LoadQueue.Slice = 4f;
        LoadQueue.BufferSize = 16;
    }

    [Exposed] public static void SetLowLoadingPriority() => LoadQueue.Slice = 2f;
}
