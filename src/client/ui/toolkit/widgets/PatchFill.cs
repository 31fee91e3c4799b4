namespace Trelm.UI;

/// <summary>How one of the nine patches of a picture is drawn.</summary>
public enum PatchFill { Invisible, Sliced, Tiled }
