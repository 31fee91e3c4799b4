namespace Trelm.UI;

/// <summary>Which point of a rich text lies at its place.</summary>
[Exposed]
public enum RichTextPivot { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight }
