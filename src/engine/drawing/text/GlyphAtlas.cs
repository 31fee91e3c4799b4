using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Trelm.Engine;

/// <summary>
/// A texture with the pictures of all glyphs that were drawn so far. When the texture is full, a larger or an empty one replaces it. The
/// old texture is destroyed a second later, because existing texts use it until they are laid out again.
/// </summary>
public sealed class GlyphAtlas
{
    /// <summary>Width and height of the texture in texels, at first and at most.</summary>
    const int FirstSize = 512, LargestSize = 4096;

    /// <summary>Lowest and highest value of <see cref="pixelLimit"/>.</summary>
    const int LeastPixels = 8, LargestPixels = 256;

    /// <summary>The height of a shelf is a multiple of this number of texels.</summary>
    const int ShelfStep = 4;

    /// <summary>
    /// If an emptied texture is full again within this number of frames, the visible text needs more space than there is.
    /// </summary>
    const int QuickFillFrames = 60;

    readonly Dictionary<ulong, AtlasGlyph> glyphs = [];
    readonly List<Shelf> shelves = [];
    readonly int largestSize;

    /// <summary>The bitmap to which each glyph is drawn before it is copied to the texture.</summary>
    readonly SKBitmap canvasPixels = new(new SKImageInfo(LargestPixels * 2, LargestPixels * 2, SKColorType.Alpha8, SKAlphaType.Premul));
    readonly SKCanvas canvas;
    readonly SKPaint paint = new() { Color = SKColors.White, IsAntialias = true };

    /// <summary>Height of all shelves together. The texture is free above this row.</summary>
    int shelvesHeight;

    /// <summary>
    /// Number of the frame in which the texture was last emptied. With the initial value, the first texture never counts as filled quickly.
    /// </summary>
    int emptiedInFrame = -QuickFillFrames;

    /// <summary>Largest font size in pixels with which glyphs are drawn at the moment. Larger text shows them enlarged.</summary>
    int pixelLimit = LargestPixels;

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
        pixels = Math.Clamp(pixels, 1, pixelLimit);
        var key = (ulong)pixels << 32 | id.Bits;
        ref var known = ref CollectionsMarshal.GetValueRefOrNullRef(glyphs, key);
        if (!Unsafe.IsNullRef(ref known)) return ref known;

        // Draw the glyph before adding it, because drawing can change the dictionary.
        var drawn = Draw(id, pixels);
        ref var added = ref CollectionsMarshal.GetValueRefOrAddDefault(glyphs, key, out _);
        added = drawn;
        return ref added;
    }

    /// <summary>Draws a glyph to the atlas texture. Returns an empty result for glyphs without a picture, such as spaces.</summary>
    AtlasGlyph Draw(GlyphId id, int pixels)
    {
        if (Font.Of(id) is not { } loadedFont) return default;
        using var font = loadedFont.Sized(pixels, id.IsBolder);
        Span<ushort> ids = [id.Glyph];
        Span<float> widths = stackalloc float[1];
        Span<SKRect> bounds = stackalloc SKRect[1];
        font.GetGlyphWidths(ids, widths, bounds, paint);
        if (bounds[0].IsEmpty) return default;

        // Skia measures the glyph from the pen position on the baseline, with y downwards. A transparent border of one pixel keeps the
        // outline smooth when the glyph is scaled or placed between two pixels.
        var left = (int)MathF.Floor(bounds[0].Left) - 1;
        var top = (int)MathF.Floor(bounds[0].Top) - 1;
        var width = Math.Min((int)MathF.Ceiling(bounds[0].Right) + 1 - left, canvasPixels.Width);
        var height = Math.Min((int)MathF.Ceiling(bounds[0].Bottom) + 1 - top, canvasPixels.Height);

        canvas.Clear();
        using var builder = new SKTextBlobBuilder();
        builder.AddPositionedRun(ids, font, [new SKPoint(-left, -top)]);
        using (var blob = builder.Build()) canvas.DrawText(blob, 0f, 0f, paint);

        var (x, y) = Reserve(width, height);
        CopyCanvas(x, y, width, height);
        var pixelSize = 1f / pixels;
        var texelSize = 1f / Texture.Width;
        // A place starts at the bottom left corner, and its y points upwards.
        var bottom = -(top + height);
        var place = new Rect(left * pixelSize, bottom * pixelSize, width * pixelSize, height * pixelSize);
        var uv = new Rect(x * texelSize, y * texelSize, width * texelSize, height * texelSize);
        return new(place, uv);
    }

    /// <summary>Copies the top left part of the canvas to a place in the texture, whose rows start at the bottom.</summary>
    void CopyCanvas(int x, int y, int width, int height)
    {
        var source = canvasPixels.GetPixelSpan();
        var target = Texture.Pixels;
        for (var row = 0; row < height; row++)
        {
            var sourceRow = source.Slice(row * canvasPixels.RowBytes, width);
            var targetY = y + height - 1 - row;
            sourceRow.CopyTo(target[(targetY * Texture.Width + x)..]);
        }
        Texture.ApplyRows(y, height);
    }

    /// <summary>Finds a free place in the texture. Glyphs of about the same height stand side by side on a shelf.</summary>
    (int X, int Y) Reserve(int width, int height)
    {
        // Leave one free texel to the right of each glyph, and at least one above it.
        var usedWidth = width + 1;
        var shelfHeight = (height + ShelfStep) / ShelfStep * ShelfStep;
        foreach (ref var shelf in CollectionsMarshal.AsSpan(shelves))
        {
            if (shelf.Height != shelfHeight || shelf.Used + usedWidth > Texture.Width) continue;
            var x = shelf.Used;
            shelf.Used += usedWidth;
            return (x, shelf.Y);
        }

        // No shelf has enough space, so start a new one above the others.
        while (shelvesHeight + shelfHeight > Texture.Height || usedWidth > Texture.Width) MakeRoom();
        var y = shelvesHeight;
        shelves.Add(new(y, shelfHeight, usedWidth));
        shelvesHeight += shelfHeight;
        return (0, y);
    }

    /// <summary>Replaces the texture by a larger one, or by an empty one when it already has the largest size.</summary>
    void MakeRoom()
    {
        var old = Texture;
        if (old.Width < largestSize) Enlarge();
        else Empty();
        // Existing texts still use the old texture until they are laid out again.
        EngineObject.Destroy(old, delay: 1f);
        Moved?.Invoke();
    }

    /// <summary>Moves all glyphs to a texture of twice the size.</summary>
    void Enlarge()
    {
        var old = Texture;
        Texture = Create(old.Width * 2);
        for (var row = 0; row < old.Height; row++)
        {
            var oldRow = old.Pixels.Slice(row * old.Width, old.Width);
            oldRow.CopyTo(Texture.Pixels[(row * Texture.Width)..]);
        }
        foreach (var key in glyphs.Keys) glyphs[key] = glyphs[key].InTextureTwiceAsLarge();
    }

    /// <summary>
    /// Replaces the texture by an empty one. The glyphs that are still visible are then drawn again. If the last texture was full too soon,
    /// halves <see cref="pixelLimit"/>, so that large glyphs need less space.
    /// </summary>
    void Empty()
    {
        var wasFilledQuickly = Clock.Frame - emptiedInFrame < QuickFillFrames;
        pixelLimit = wasFilledQuickly ? Math.Max(LeastPixels, pixelLimit / 2) : LargestPixels;
        emptiedInFrame = Clock.Frame;
        Texture = Create(Texture.Width);
        glyphs.Clear();
        shelves.Clear();
        shelvesHeight = 0;
    }

    static Texture2D Create(int size) => new(size, size, TextureFormat.Alpha8) { Name = "glyphs" };

    /// <summary>A row of glyphs in the texture. Used is the width in texels that its glyphs take together.</summary>
    record struct Shelf(int Y, int Height, int Used);
}
