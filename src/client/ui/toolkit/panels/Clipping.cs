namespace Trelm.UI;

/// <summary>How a panel clips its content.</summary>
public enum Clipping
{
    /// <summary>The panel has no region of its own and shows everything.</summary>
    None = 0,

    /// <summary>Clips to the region, and applies a mask texture to it.</summary>
    TextureClip = 1,

    /// <summary>Clips to the region, with soft edges.</summary>
    SoftClip = 3,

    /// <summary>Has a region, for example for anchors, but shows everything.</summary>
    RegionOnly = 4
}
