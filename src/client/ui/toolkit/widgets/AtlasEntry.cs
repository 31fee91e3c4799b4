namespace Trelm.UI;

/// <summary>One picture in an atlas, in its pixels; y counts from the top.</summary>
[Exposed]
public sealed class AtlasEntry
{
    public string name = "";
    public int x, y, width, height;

    /// <summary>What slicing does not stretch.</summary>
    public int borderLeft, borderRight, borderTop, borderBottom;

    /// <summary>Empty pixels that were cut off around the picture.</summary>
    public int paddingLeft, paddingRight, paddingTop, paddingBottom;
}
