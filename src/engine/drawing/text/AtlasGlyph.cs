namespace Trelm.Engine;

/// <summary>
/// The picture of a glyph. <see cref="Place"/> is its rectangle relative to the pen position, in units of the font size with y upwards.
/// <see cref="Uv"/> is its rectangle in the atlas texture. Both are empty for characters without a picture, such as spaces.
/// </summary>
public readonly record struct AtlasGlyph(Rect Place, Rect Uv)
{
    public bool IsEmpty => Place.Width == 0f;

    /// <summary>
    /// Returns the glyph after its texture was replaced by one of twice the size, in which all texels keep their position.
    /// </summary>
    internal AtlasGlyph InTextureTwiceAsLarge() => this with { Uv = new(Uv.X * 0.5f, Uv.Y * 0.5f, Uv.Width * 0.5f, Uv.Height * 0.5f) };
}
