namespace Trelm.Engine;

/// <summary>The glyphs of a word, in the order of its characters. All lengths are in units of the font size.</summary>
sealed record ShapedWord(ShapedGlyph[] Glyphs, float Width)
{
    public static readonly ShapedWord None = new([], 0f);
}
