namespace Trelm.Engine;

/// <summary>A word turned into glyphs, in the order of its characters. All lengths are shares of the font size.</summary>
sealed record ShapedWord(ShapedGlyph[] Glyphs, float Width)
{
    public static readonly ShapedWord None = new([], 0f);
}

/// <summary>A glyph of a word: where its pen stands from the word's left end, and the first character that it shows.</summary>
record struct ShapedGlyph(GlyphId Id, int Character, float X, float Y, float Advance);

/// <summary>Names a glyph of any loaded font.</summary>
/// <param name="Bits">The font's number, whether it is made bolder, and the glyph's place in the font.</param>
public readonly record struct GlyphId(uint Bits)
{
    public GlyphId(int font, bool bolder, ushort glyph) : this((uint)font << 17 | (bolder ? 1u << 16 : 0) | glyph) { }

    public int Font => (int)(Bits >> 17);
    public bool IsBolder => (Bits >> 16 & 1) != 0;
    public ushort Glyph => (ushort)Bits;
}
