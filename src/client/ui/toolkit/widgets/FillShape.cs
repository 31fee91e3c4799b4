namespace Trelm.UI;

/// <summary>Direction in which a partly filled picture grows: from the left, from the bottom, or clockwise from the top.</summary>
public enum FillShape { Horizontal, Vertical, Circle = 4 }
