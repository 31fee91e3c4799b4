namespace Trelm.Content;

/// <summary>Keeps one asset loaded until its object is destroyed or another asset takes its place.</summary>
public sealed class AssetHold : Component
{
    EngineObject? held;

    /// <summary>
    /// Path of the asset that was requested last. Other assets that finish loading later are outdated and must be ignored.
    /// </summary>
    public string? Wanted { get; set; }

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
