namespace Trelm.Engine;

/// <summary>
/// A glyph of a word. Character is the index of the first character that the glyph shows. X and Y are the pen position on the baseline,
/// from the left end of the word. Advance is the distance to the next pen position. All lengths are in units of the font size.
/// </summary>
record struct ShapedGlyph(GlyphId Id, int Character, float X, float Y, float Advance);
