namespace Trelm.Engine;

/// <summary>Names a glyph of any loaded font.</summary>
/// <param name="Bits">The font's number, whether it is made bolder, and the glyph's place in the font.</param>
public readonly record struct GlyphId(uint Bits)
{
    public GlyphId(int font, bool bolder, ushort glyph) : this((uint)font << 17 | (bolder ? 1u << 16 : 0) | glyph) { }

    public int Font => (int)(Bits >> 17);
    public bool IsBolder => (Bits >> 16 & 1) != 0;
    public ushort Glyph => (ushort)Bits;
}
