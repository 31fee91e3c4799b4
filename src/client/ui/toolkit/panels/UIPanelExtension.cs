namespace Trelm.UI;

/// <summary>Lets scripts read the region of a panel as single numbers.</summary>
public static class UIPanelExtension
{
    [Exposed] public static void GetClipOffset(this WidgetPanel panel, out float x, out float y) => (x, y) = (panel.regionOffset.X, panel.regionOffset.Y);

    [Exposed]
    public static void GetBaseClipRegion(this WidgetPanel panel, out float x, out float y, out float z, out float w)
    {
        var region = panel.ownRegion;
        (x, y, z, w) = (region.X, region.Y, region.Z, region.W);
    }
}
