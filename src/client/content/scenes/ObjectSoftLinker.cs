namespace Trelm.Content;

/// <summary>A reference to an asset by its path, which loads the asset only when somebody asks for it.</summary>
public sealed class ObjectSoftLinker : IDisposable
{
    public string assetPath = "";
    EngineObject? asset;

    public bool isValid => !string.IsNullOrEmpty(assetPath);

    /// <summary>Loads and holds the asset the first time; null, and tried again next time, where that fails.</summary>
    public T? GetTarget<T>() where T : EngineObject
    {
        if (asset == null && isValid) asset = ResourcesMgr.Instance.Load<T>(assetPath, autoRef: true);
        return asset as T;
    }

    /// <summary>Gives the asset back; the path stays.</summary>
    public void Unlink()
    {
        if (asset is not null) ResourcesMgr.Instance.Unload(asset);
        asset = null;
    }

    public void Dispose() => Unlink();
}
