namespace Trelm.Content;

/// <summary>A bundle that is open or opening, with the number of its holds.</summary>
public sealed class LoadedAssetBundle
{
    /// <summary>Missing while the bundle opens, and for good when its file could not be opened.</summary>
    public Bundle? assetBundle { get; private set; }

    public AsyncOperation<Bundle?>? asyncOp { get; private set; }
    public int referCount { get; private set; }

    public LoadedAssetBundle(Bundle? bundle) => assetBundle = bundle;
    public LoadedAssetBundle(AsyncOperation<Bundle?> request) => asyncOp = request;

    /// <summary>Open, and not unloaded behind our back.</summary>
    public bool IsOpen => assetBundle != null;

    /// <summary>Takes a hold in any case, to be given back also when there is no such asset.</summary>
    public T? LoadAsset<T>(string path) where T : EngineObject
    {
        referCount++;
        return Opened().Load<T>(path);
    }

    public AssetRequest LoadAssetAsync(string path)
    {
        referCount++;
        return Opened().LoadAsync(path);
    }

    /// <summary>Each asset counts as a hold.</summary>
    public List<T> LoadAllAssets<T>() where T : EngineObject
    {
        var assets = Opened().LoadAll<T>();
        referCount += assets.Count;
        return assets;
    }

    public void UnloadAsset(string? path)
    {
        if (!string.IsNullOrEmpty(path)) referCount--;
    }

    /// <summary>Another bundle, which needs this one, holds it.</summary>
    public void BindBundle(string? bundleName)
    {
        if (!string.IsNullOrEmpty(bundleName)) referCount++;
    }

    public void UnBindBundle(string? bundleName)
    {
        if (!string.IsNullOrEmpty(bundleName)) referCount--;
    }

    /// <summary>Takes over a bundle that is opening, and finishes that at once if need be.</summary>
    public void OnAsyncLoad()
    {
        if (asyncOp is not { } pending) return;
        asyncOp = null;
        assetBundle = pending.Result;
    }

    /// <summary>Closes the bundle and destroys everything loaded from it.</summary>
    public void Unload()
    {
        // one that is still opening would stay open with nobody to close it
        OnAsyncLoad();
        if (assetBundle != null) assetBundle.Unload();
        assetBundle = null;
    }

    public void Log(string text) { }

    Bundle Opened() => assetBundle != null ? assetBundle : throw new InvalidOperationException("its bundle could not be opened");
}
