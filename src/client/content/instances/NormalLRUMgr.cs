namespace Trelm.Content;

/// <summary>Pool of ordinary scene objects, shared by all their templates.</summary>
public sealed class NormalLRUMgr : LRUObjectPoolT<NormalLRUMgr>
{
    public override void OnCreate() => Init(maxCount: 32, delayDestroy: 0);
}
