using System.Runtime.InteropServices;
using SkiaSharp;

namespace Trelm.Engine;

/// <summary>
/// A texture with the pictures of all glyphs that were drawn so far. When the texture is full, a larger or an empty one replaces it. The
/// old texture is destroyed a second later, so that existing texts can use it until they are laid out again.
/// </summary>
public sealed class GlyphAtlas
{
    const int FirstSize = 512, LargestSize = 4096, LargestPixels = 256, LeastPixels = 8, ShelfStep = 4;

    /// <summary>
    /// When the largest texture is full again within this number of frames, the visible text needs more space than there is.
    /// </summary>
    const int SoonFull = 60;

    readonly Dictionary<ulong, AtlasGlyph> glyphs = [];
    readonly List<Shelf> shelves = [];
    readonly int largestSize;
    readonly SKBitmap canvasPixels = new(new SKImageInfo(LargestPixels * 2, LargestPixels * 2, SKColorType.Alpha8, SKAlphaType.Premul));
    readonly SKCanvas canvas;
    readonly SKPaint paint = new() { Color = SKColors.White, IsAntialias = true };
    int top, mostPixels = LargestPixels, emptiedAt = -SoonFull;

    internal GlyphAtlas(int firstSize = FirstSize, int largestSize = LargestSize)
    {
        this.largestSize = largestSize;
        canvas = new(canvasPixels);
        Texture = Create(firstSize);
    }

    public static GlyphAtlas Shared => field ??= new();

    /// <summary>
    /// Raised when the glyphs have moved to another texture, so that all texts have to be filled again. This can happen while a text is
    /// being filled.
    /// </summary>
    public static event Action? Moved;

    /// <summary>The atlas texture. Its colour is white, and the alpha channel contains the glyphs.</summary>
    public Texture2D Texture { get; private set; }

    public int Count => glyphs.Count;

    /// <summary>Returns the picture of a glyph for a font size in pixels. The picture is drawn when it is first requested.</summary>
    public ref readonly AtlasGlyph Find(GlyphId id, int pixels)
    {
        pixels = Math.Clamp(pixels, 1, mostPixels);
        var key = (ulong)pixels << 32 | id.Bits;
        ref var glyph = ref CollectionsMarshal.GetValueRefOrNullRef(glyphs, key);
        if (!System.Runtime.CompilerServices.Unsafe.IsNullRef(ref glyph)) return ref glyph;
        var drawn = Draw(id, pixels);
        glyph = ref CollectionsMarshal.GetValueRefOrAddDefault(glyphs, key, out _);
        glyph = drawn;
        return ref glyph;
    }

    AtlasGlyph Draw(GlyphId id, int pixels)
    {
        if (Font.Of(id) is not { } from) return default;
        using var font = from.Sized(pixels, id.IsBolder);
        Span<ushort> ids = [id.Glyph];
        Span<float> widths = stackalloc float[1];
        Span<SKRect> bounds = stackalloc SKRect[1];
        font.GetGlyphWidths(ids, widths, bounds, paint);
        if (bounds[0].IsEmpty) return default;

        // A transparent border of one pixel keeps the outline smooth when the glyph is scaled or placed between two pixels.
        var left = (int)MathF.Floor(bounds[0].Left) - 1;
        var above = (int)MathF.Floor(bounds[0].Top) - 1;
        var width = Math.Min((int)MathF.Ceiling(bounds[0].Right) + 1 - left, canvasPixels.Width);
        var height = Math.Min((int)MathF.Ceiling(bounds[0].Bottom) + 1 - above, canvasPixels.Height);

        canvas.Clear();
        using var builder = new SKTextBlobBuilder();
        builder.AddPositionedRun(ids, font, [new SKPoint(-left, -above)]);
        using (var blob = builder.Build()) canvas.DrawText(blob, 0f, 0f, paint);

        var (x, y) = Reserve(width, height);
        var source = canvasPixels.GetPixelSpan();
        var target = Texture.Pixels;
        for (var row = 0; row < height; row++)
            source.Slice(row * canvasPixels.RowBytes, width).CopyTo(target[((y + height - 1 - row) * Texture.Width + x)..]);
        Texture.ApplyRows(y, height);
        var (share, texel) = (1f / pixels, 1f / Texture.Width);
        return new(new(left * share, (-above - height) * share, width * share, height * share), new(x * texel, y * texel, width * texel, height * texel));
    }

    /// <summary>Finds a free place in the texture. Glyphs of about the same height stand side by side on a shelf.</summary>
    (int X, int Y) Reserve(int width, int height)
    {
        var step = (height + ShelfStep) / ShelfStep * ShelfStep;
        foreach (ref var shelf in CollectionsMarshal.AsSpan(shelves))
        {
            if (shelf.Height != step || shelf.Used + width + 1 > Texture.Width) continue;
            shelf.Used += width + 1;
            return (shelf.Used - width - 1, shelf.Y);
        }
        while (top + step > Texture.Height || width + 1 > Texture.Width) MakeRoom();
        shelves.Add(new(top, step, width + 1));
        top += step;
        return (0, top - step);
    }

    void MakeRoom()
    {
        var old = Texture;
        if (old.Width < largestSize)
        {
            Texture = Create(old.Width * 2);
            for (var row = 0; row < old.Height; row++) old.Pixels.Slice(row * old.Width, old.Width).CopyTo(Texture.Pixels[(row * Texture.Width)..]);
            foreach (var key in glyphs.Keys) glyphs[key] = glyphs[key].InTextureTwiceAsLarge();
        }
        else
        {
            // Begin with an empty texture, to which only the glyphs that are still visible return. If the last one was filled too quickly,
            // also halve the largest font size, so that the glyphs need less space.
            mostPixels = Clock.Frame - emptiedAt < SoonFull ? Math.Max(LeastPixels, mostPixels / 2) : LargestPixels;
            emptiedAt = Clock.Frame;
            Texture = Create(old.Width);
            glyphs.Clear();
            shelves.Clear();
            top = 0;
        }
        EngineObject.Destroy(old, 1f);
        Moved?.Invoke();
    }

    static Texture2D Create(int size) => new(size, size, TextureFormat.Alpha8) { Name = "glyphs" };

    record struct Shelf(int Y, int Height, int Used);
}
