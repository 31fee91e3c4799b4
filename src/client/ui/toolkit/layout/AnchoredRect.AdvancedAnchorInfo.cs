namespace Trelm.UI;

/// <summary>Anchors as the scripts give them.</summary>
public abstract partial class AnchoredRect
{
    /// <summary>The anchors of all four sides, set in one go.</summary>
    [Exposed]
    public struct AdvancedAnchorInfo
    {
        public AnchorItemInfo Left, Right, Bottom, Top;
    }

    /// <summary>The anchor of one side.</summary>
    [Exposed]
    public struct AnchorItemInfo
    {
        public Transform? Anchor;
        public float dire;
        public int Offset;
    }
}
