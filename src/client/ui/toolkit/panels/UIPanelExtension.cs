namespace Trelm.UI;

/// <summary>Regions of a panel as single numbers, for the scripts.</summary>
public static class UIPanelExtension
{
    [Exposed] public static void GetClipOffset(this UIPanel panel, out float x, out float y) => (x, y) = (panel.clipOffset.X, panel.clipOffset.Y);

    [Exposed]
    public static void GetBaseClipRegion(this UIPanel panel, out float x, out float y, out float z, out float w)
    {
        var region = panel.baseClipRegion;
        (x, y, z, w) = (region.X, region.Y, region.Z, region.W);
    }
}
