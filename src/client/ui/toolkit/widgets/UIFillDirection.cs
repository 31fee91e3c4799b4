namespace Trelm.UI;

/// <summary>Which way a filled sprite grows: from the left, from the bottom, or clockwise from the top.</summary>
public enum UIFillDirection { Horizontal, Vertical, Radial360 = 4 }
