namespace Trelm.Content;

/// <summary>
/// Refers to an asset by its path. The asset is loaded when it is first needed, and kept until <see cref="Unlink"/> is called.
/// </summary>
public sealed class ObjectSoftLinker : IDisposable
{
    public string assetPath = "";
    EngineObject? asset;

    public bool isValid => !string.IsNullOrEmpty(assetPath);

    /// <summary>Returns the asset, which the first call loads. If loading fails, returns null, and the next call tries again.</summary>
    public T? GetTarget<T>() where T : EngineObject
    {
        if (asset == null && isValid) asset = ResourcesMgr.Instance.Load<T>(assetPath, autoRef: true);
        return asset as T;
    }

    /// <summary>Releases the asset but keeps the path.</summary>
    public void Unlink()
    {
        if (asset is not null) ResourcesMgr.Instance.Unload(asset);
        asset = null;
    }

    public void Dispose() => Unlink();
}
