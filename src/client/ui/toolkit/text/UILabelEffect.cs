namespace Trelm.UI;

/// <summary>What is drawn behind a text.</summary>
public enum UILabelEffect { None, Shadow, Outline, Outline8 }
