namespace Trelm.UI;

/// <summary>How one patch of a sliced or advanced sprite is drawn.</summary>
public enum PatchFill { Invisible, Sliced, Tiled }
