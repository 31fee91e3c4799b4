namespace Trelm.Content;

/// <summary>Free ordinary objects.</summary>
public sealed class NormalLRUMgr : LRUObjectPoolT<NormalLRUMgr>
{
    public override void OnCreate() => Init(32, 0);
}
