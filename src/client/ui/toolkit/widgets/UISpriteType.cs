namespace Trelm.UI;

/// <summary>How a sprite fills its rectangle.</summary>
public enum UISpriteType { Simple, Sliced, Tiled, Filled, Advanced }
