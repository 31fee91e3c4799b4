namespace Trelm.Content;

/// <summary>Free UI objects.</summary>
public sealed class UILRUMgr : LRUObjectPoolT<UILRUMgr>
{
    public override void OnCreate() => Init(32, 0);
}
