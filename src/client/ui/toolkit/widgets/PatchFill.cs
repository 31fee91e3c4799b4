namespace Trelm.UI;

/// <summary>How one of the nine patches of a picture is drawn.</summary>
public enum PatchFill
{
    Invisible,

    /// <summary>The patch is stretched to its area.</summary>
    Sliced,

    /// <summary>The patch is repeated at its own size until its area is covered.</summary>
    Tiled
}
