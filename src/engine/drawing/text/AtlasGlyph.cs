namespace Trelm.Engine;

/// <summary>The picture of a glyph: its rectangle around the pen as shares of the font size, y upwards, and its place in the texture. Spaces have no size.</summary>
public readonly record struct AtlasGlyph(Rect Place, Rect Uv)
{
    public bool IsEmpty => Place.Width == 0f;

    internal AtlasGlyph InTextureTwiceAsLarge() => this with { Uv = new(Uv.X * 0.5f, Uv.Y * 0.5f, Uv.Width * 0.5f, Uv.Height * 0.5f) };
}
