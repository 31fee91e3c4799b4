namespace Trelm.UI;

/// <summary>Lets scripts set all anchors of a rectangle with one call.</summary>
public static class UIRectExtension
{
    /// <summary>Sets the anchors of all four sides, and moves and resizes the rectangle accordingly at once.</summary>
    [Exposed]
    public static void SetAnchor(this AnchoredRect rect, AnchoredRect.AdvancedAnchorInfo info)
    {
        Set(rect.leftAnchor, info.Left);
        Set(rect.rightAnchor, info.Right);
        Set(rect.bottomAnchor, info.Bottom);
        Set(rect.topAnchor, info.Top);
        rect.RefreshAnchors();
        rect.UpdateAnchors();

        static void Set(SideAnchor point, AnchoredRect.AnchorItemInfo item) => point.Set(item.Anchor, item.dire, item.Offset);
    }
}
