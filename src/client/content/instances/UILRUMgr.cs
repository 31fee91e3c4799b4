namespace Trelm.Content;

/// <summary>Pool of UI objects, shared by all their templates.</summary>
public sealed class UILRUMgr : LRUObjectPoolT<UILRUMgr>
{
    public override void OnCreate() => Init(maxCount: 32, delayDestroy: 0);
}
