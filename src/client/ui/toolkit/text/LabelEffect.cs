namespace Trelm.UI;

/// <summary>What is drawn behind a text.</summary>
[Exposed]
public enum LabelEffect { None, Shadow, Outline, Outline8 }
