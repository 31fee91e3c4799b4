namespace Trelm.Content;

/// <summary>A bundle that is open or being opened, with the number of references to it. It is closed when there are none left.</summary>
public sealed class LoadedAssetBundle
{
    /// <summary>The open bundle. Null while it is being opened, and also when its file could not be opened.</summary>
    public Bundle? assetBundle { get; private set; }

    /// <summary>The operation that opens the bundle, or null when this is done.</summary>
    public AsyncOperation<Bundle?>? asyncOp { get; private set; }

    /// <summary>Number of references to this bundle, from loaded assets and from other bundles.</summary>
    public int referCount { get; private set; }

    public LoadedAssetBundle(Bundle? bundle) => assetBundle = bundle;
    public LoadedAssetBundle(AsyncOperation<Bundle?> request) => asyncOp = request;

    /// <summary>True when the bundle is open. False also after its <see cref="Bundle"/> was destroyed elsewhere.</summary>
    public bool IsOpen => assetBundle != null;

    /// <summary>
    /// Loads an asset and adds a reference to the bundle. The caller has to release that reference even when the result is null.
    /// </summary>
    public T? LoadAsset<T>(string path) where T : EngineObject
    {
        referCount++;
        return GetOpenBundle().Load<T>(path);
    }

    /// <summary>Starts to load an asset, and adds a reference to the bundle.</summary>
    public AssetRequest LoadAssetAsync(string path)
    {
        referCount++;
        return GetOpenBundle().LoadAsync(path);
    }

    /// <summary>Loads all assets of this type and adds one reference to the bundle for each of them.</summary>
    public List<T> LoadAllAssets<T>() where T : EngineObject
    {
        var assets = GetOpenBundle().LoadAll<T>();
        referCount += assets.Count;
        return assets;
    }

    /// <summary>Releases the reference of an asset. Does nothing if the path is empty.</summary>
    public void UnloadAsset(string? path)
    {
        if (!string.IsNullOrEmpty(path)) referCount--;
    }

    /// <summary>Adds a reference for another bundle that depends on this one. Does nothing if the name is empty.</summary>
    public void BindBundle(string? bundleName)
    {
        if (!string.IsNullOrEmpty(bundleName)) referCount++;
    }

    /// <summary>Releases the reference of another bundle. Does nothing if the name is empty.</summary>
    public void UnBindBundle(string? bundleName)
    {
        if (!string.IsNullOrEmpty(bundleName)) referCount--;
    }

    /// <summary>If the bundle is still being opened, finishes that now and stores the result.</summary>
    public void OnAsyncLoad()
    {
        if (asyncOp is not { } openOperation) return;
        asyncOp = null;
        assetBundle = openOperation.Result;
    }

    /// <summary>Closes the bundle and destroys everything loaded from it.</summary>
    public void Unload()
    {
        // Finish opening the bundle first. Otherwise it would open later, with nobody left to close it.
        OnAsyncLoad();
        if (assetBundle != null) assetBundle.Unload();
        assetBundle = null;
    }

    public void Log(string text) { }

    Bundle GetOpenBundle() => assetBundle != null ? assetBundle : throw new InvalidOperationException("its bundle could not be opened");
}
