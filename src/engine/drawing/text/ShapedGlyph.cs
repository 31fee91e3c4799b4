namespace Trelm.Engine;

/// <summary>
/// A glyph of a word. X and Y are its pen position, from the left end of the word. Character is the index of the first character that the
/// glyph shows.
/// </summary>
record struct ShapedGlyph(GlyphId Id, int Character, float X, float Y, float Advance);
