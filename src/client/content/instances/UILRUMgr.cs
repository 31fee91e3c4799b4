namespace Trelm.Content;

/// <summary>Pool of UI objects, shared by all their templates.</summary>
public sealed class UILRUMgr : LRUObjectPoolT<UILRUMgr>
{
    public override void OnCreate() => Init(32, 0);
}
