namespace Trelm.Engine;

/// <summary>
/// A glyph with its position in the text. X and Y are the pen position on the baseline, measured from the top left of the text with y
/// upwards.
/// </summary>
public record struct TextGlyph(GlyphId Id, int Character, int Line, float X, float Y, float Advance);
