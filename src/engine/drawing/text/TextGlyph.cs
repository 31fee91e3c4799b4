namespace Trelm.Engine;

/// <summary>A glyph in its place: the pen's start on the baseline, from the top left of the text with y upwards.</summary>
public record struct TextGlyph(GlyphId Id, int Character, int Line, float X, float Y, float Advance);
