namespace Trelm.UI;

/// <summary>What happens to a text that does not fit: the text shrinks, is cut, makes the label larger both ways or in height, or scrolls.</summary>
[Exposed]
public enum LabelOverflow { ShrinkContent, ClampContent, ResizeFreely, ResizeHeight, Scroll }
