namespace Trelm.UI;

/// <summary>The point of a rich text that is placed at the position of its object.</summary>
[Exposed]
public enum RichTextPivot { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight }
