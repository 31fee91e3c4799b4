namespace Trelm.Engine;

/// <summary>Identifies a glyph of any loaded font.</summary>
/// <param name="Bits">
/// The number of the font, whether the glyph is made bolder artificially, and the index of the glyph in the font.
/// </param>
public readonly record struct GlyphId(uint Bits)
{
    public GlyphId(int font, bool bolder, ushort glyph) : this((uint)font << 17 | (bolder ? 1u << 16 : 0) | glyph) { }

    public int Font => (int)(Bits >> 17);
    public bool IsBolder => (Bits >> 16 & 1) != 0;
    public ushort Glyph => (ushort)Bits;
}
