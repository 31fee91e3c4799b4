namespace Trelm.Content;

/// <summary>Component that keeps one asset loaded, until its object is destroyed or it receives another asset.</summary>
public sealed class AssetHold : Component
{
    EngineObject? held;

    /// <summary>
    /// Path of the asset that was requested last. If another asset arrives later, it belongs to an older request and has to be ignored.
    /// </summary>
    public string? Wanted { get; set; }

    /// <summary>Keeps this asset loaded from now on, and releases the previous one.</summary>
    public void Hold(EngineObject asset)
    {
        ResourcesMgr.Instance.AddRef(asset);
        Release();
        held = asset;
    }

    protected override void OnDestroyed() => Release();

    void Release()
    {
        if (held is not null) ResourcesMgr.Instance.Unload(held);
    }
}
