namespace Trelm.UI;

/// <summary>The point of a widget that lies at the position of its transform.</summary>
public enum PivotPoint { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight }
