namespace Trelm.UI;

/// <summary>The anchors of all four sides, set in one go.</summary>
public struct AdvancedAnchorInfo
{
    public AnchorItemInfo Left, Right, Bottom, Top;
}
