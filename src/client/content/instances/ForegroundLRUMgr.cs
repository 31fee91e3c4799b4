namespace Trelm.Content;

/// <summary>Free decorations of the map's foreground.</summary>
public sealed class ForegroundLRUMgr : LRUObjectPoolT<ForegroundLRUMgr>
{
    public override void OnCreate() => Init(64, 0);
}
