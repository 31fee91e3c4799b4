namespace Trelm.Engine;

/// <summary>A glyph of a word: where its pen stands from the word's left end, and the first character that it shows.</summary>
record struct ShapedGlyph(GlyphId Id, int Character, float X, float Y, float Advance);
