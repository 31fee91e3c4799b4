namespace Trelm.UI;

/// <summary>The four sides of a rectangle, in the order in which anchors are listed.</summary>
public enum RectSide { Left, Right, Bottom, Top }
