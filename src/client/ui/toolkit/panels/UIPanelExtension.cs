namespace Trelm.UI;

/// <summary>Lets scripts read the region of a panel as single numbers.</summary>
public static class UIPanelExtension
{
    [Exposed]
    public static void GetClipOffset(this WidgetPanel panel, out float x, out float y)
    {
        var offset = panel.regionOffset;
        (x, y) = (offset.X, offset.Y);
    }

    [Exposed]
    public static void GetBaseClipRegion(this WidgetPanel panel, out float x, out float y, out float z, out float w)
    {
        var region = panel.ownRegion;
        (x, y, z, w) = (region.X, region.Y, region.Z, region.W);
    }
}
