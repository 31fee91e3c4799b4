namespace Trelm.UI;

/// <summary>Direction in which a partly filled picture grows: from the left, from the bottom, or clockwise from the top.</summary>
/// <remarks>Templates can contain the numbers instead of the names, so the numbers must stay the same.</remarks>
public enum FillShape { Horizontal, Vertical, Circle = 4 }
