namespace Trelm.UI;

/// <summary>One side's anchor as the scripts give it.</summary>
public struct AnchorItemInfo
{
    public Transform? Anchor;
    public float dire;
    public int Offset;
}
