namespace Trelm.UI;

/// <summary>How a sprite fills its rectangle.</summary>
public enum PictureFill { Simple, Sliced, Tiled, Filled, Advanced }
