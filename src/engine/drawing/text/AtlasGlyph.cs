namespace Trelm.Engine;

/// <summary>The picture of a glyph: its rectangle around the pen in pixels, y upwards, and its place in the texture. Spaces have no size.</summary>
public readonly record struct AtlasGlyph(Rect Place, Rect Uv)
{
    internal AtlasGlyph(int left, int bottom, int width, int height, int x, int y, float texel)
        : this(new(left, bottom, width, height), new(x * texel, y * texel, width * texel, height * texel)) { }

    public bool IsEmpty => Place.Width == 0f;

    internal AtlasGlyph InTextureTwiceAsLarge() => this with { Uv = new(Uv.X * 0.5f, Uv.Y * 0.5f, Uv.Width * 0.5f, Uv.Height * 0.5f) };
}
