namespace Trelm.UI;

/// <summary>The point of a widget that lies on its transform.</summary>
public enum PivotPoint { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight }
