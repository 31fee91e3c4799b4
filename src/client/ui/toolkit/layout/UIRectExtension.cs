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
        // RefreshAnchors lets the rectangle follow its anchors in the next frames. UpdateAnchors moves it to them now.
        rect.RefreshAnchors();
        rect.UpdateAnchors();

        // The field dire is the position on the target: 0 is its left or bottom side, and 1 its right or top side.
        static void Set(SideAnchor side, AnchoredRect.AnchorItemInfo item) =>
            side.Set(item.Anchor, relative: item.dire, absolute: item.Offset);
    }
}
