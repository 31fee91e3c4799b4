namespace Trelm.Content;

/// <summary>Pool of decorations in the foreground of the map, shared by all their templates.</summary>
public sealed class ForegroundLRUMgr : LRUObjectPoolT<ForegroundLRUMgr>
{
    public override void OnCreate() => Init(maxCount: 64, delayDestroy: 0);
}
