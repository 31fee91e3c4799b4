namespace Trelm.UI;

/// <summary>How a picture fills its rectangle.</summary>
public enum PictureFill
{
    /// <summary>The whole picture is stretched.</summary>
    Simple,

    /// <summary>The picture is divided into nine patches, so that the borders keep their width.</summary>
    Sliced,

    /// <summary>The picture is repeated at its own size.</summary>
    Tiled,

    /// <summary>Only a part of the picture is drawn, depending on the fill amount.</summary>
    Filled,

    /// <summary>Like Sliced, but the centre and each side can be stretched, tiled or invisible.</summary>
    Advanced
}
