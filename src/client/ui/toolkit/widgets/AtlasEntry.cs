namespace Trelm.UI;

/// <summary>A picture in an atlas. All values are pixels of the atlas texture, and y counts from the top.</summary>
[Exposed]
public sealed class AtlasEntry
{
    public string name = "";
    public int x, y, width, height;

    /// <summary>Width of the borders, which keep their size when the picture is drawn in patches.</summary>
    public int borderLeft, borderRight, borderTop, borderBottom;

    /// <summary>
    /// Transparent pixels that were cut off when the picture was packed. Widgets leave this space free around the picture.
    /// </summary>
    public int paddingLeft, paddingRight, paddingTop, paddingBottom;
}
