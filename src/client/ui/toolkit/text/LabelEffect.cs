namespace Trelm.UI;

/// <summary>Effect behind a text: none, a shadow, or an outline that is made of four or eight copies of the text.</summary>
[Exposed]
public enum LabelEffect { None, Shadow, Outline, Outline8 }
