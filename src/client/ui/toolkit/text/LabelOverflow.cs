namespace Trelm.UI;

/// <summary>The treatment of a text that does not fit into its label.</summary>
[Exposed]
public enum LabelOverflow
{
    /// <summary>The font size becomes smaller.</summary>
    ShrinkContent,

    /// <summary>The text is cut off.</summary>
    ClampContent,

    /// <summary>The label takes the size of the text.</summary>
    ResizeFreely,

    /// <summary>The label keeps its width and takes the height of the text.</summary>
    ResizeHeight,

    /// <summary>Lines do not break, and the text moves through the label.</summary>
    Scroll
}
