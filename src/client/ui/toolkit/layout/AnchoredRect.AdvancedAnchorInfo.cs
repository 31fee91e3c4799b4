namespace Trelm.UI;

/// <summary>This part of the class contains the structs with which scripts set anchors.</summary>
public abstract partial class AnchoredRect
{
    /// <summary>The anchors of all four sides, for <see cref="UIRectExtension.SetAnchor"/>.</summary>
    [Exposed]
    public struct AdvancedAnchorInfo
    {
        public AnchorItemInfo Left, Right, Bottom, Top;
    }

    /// <summary>The anchor of one side.</summary>
    [Exposed]
    public struct AnchorItemInfo
    {
        /// <summary>The object to which the side is anchored, or null for none.</summary>
        public Transform? Anchor;

        /// <summary>Position on the target, 0 to 1, as in <see cref="SideAnchor.relative"/>.</summary>
        public float dire;

        /// <summary>Offset from the position on the target, in UI units.</summary>
        public int Offset;
    }
}
