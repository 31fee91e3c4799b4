namespace Trelm.Engine;

/// <summary>Where the lines of a text stand in their box. Justified ones fill it, save the last of a paragraph.</summary>
public enum TextAlignment { Left, Center, Right, Justified }
