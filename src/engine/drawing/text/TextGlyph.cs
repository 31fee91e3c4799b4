namespace Trelm.Engine;

/// <summary>
/// A glyph with its position in the text. Character is the index of its first character. X and Y are the pen position on the baseline,
/// measured from the top left of the text with y upwards. Advance is the distance to the next pen position.
/// </summary>
public record struct TextGlyph(GlyphId Id, int Character, int Line, float X, float Y, float Advance);
