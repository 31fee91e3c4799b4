namespace Trelm.Engine;

/// <summary>
/// How the lines of a text are aligned in their box. Justified lines fill the whole width, except for the last line of a paragraph.
/// </summary>
public enum TextAlignment { Left, Center, Right, Justified }
