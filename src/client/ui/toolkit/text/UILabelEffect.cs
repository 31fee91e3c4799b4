namespace Trelm.UI;

/// <summary>What is drawn behind a text.</summary>
[Exposed]
public enum UILabelEffect { None, Shadow, Outline, Outline8 }
