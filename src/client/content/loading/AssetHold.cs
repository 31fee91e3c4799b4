namespace Trelm.Content;

/// <summary>Keeps an asset loaded for as long as its object lives or holds another.</summary>
public sealed class AssetHold : Component
{
    EngineObject? held;

    /// <summary>What was asked for last: an earlier one may arrive after it.</summary>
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
