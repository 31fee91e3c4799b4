namespace Trelm.UI;

/// <summary>Which way a filled sprite grows: from the left, from the bottom, or clockwise from the top.</summary>
public enum FillShape { Horizontal, Vertical, Circle = 4 }
