namespace Trelm.Content;

/// <summary>Free effects.</summary>
public sealed class EffectLRUMgr : LRUObjectPoolT<EffectLRUMgr>
{
    public override void OnCreate() => Init(64, 0);
}
