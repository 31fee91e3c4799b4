namespace Trelm.Content;

/// <summary>Pool of effects, shared by all their templates.</summary>
public sealed class EffectLRUMgr : LRUObjectPoolT<EffectLRUMgr>
{
    public override void OnCreate() => Init(maxCount: 64, delayDestroy: 0);
}
