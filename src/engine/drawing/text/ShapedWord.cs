namespace Trelm.Engine;

/// <summary>A word turned into glyphs, in the order of its characters. All lengths are shares of the font size.</summary>
sealed record ShapedWord(ShapedGlyph[] Glyphs, float Width)
{
    public static readonly ShapedWord None = new([], 0f);
}
