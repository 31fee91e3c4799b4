using System.Buffers;

namespace Trelm.Engine;

/// <summary>A texture whose content is set by the program. Changes are visible after a call to <see cref="Apply"/>.</summary>
public sealed class Texture2D : Texture
{
    /// <summary>
    /// The copy of the texels in memory, or null when it was dropped. The array comes from the shared array pool. With a new array for each
    /// of thousands of loaded pictures, the garbage collector would be busy all the time.
    /// </summary>
    byte[]? pixels;

    /// <summary>The texture on the graphics card, or null when it was not uploaded yet.</summary>
    GlTexture? gpu;

    /// <summary>The range of rows to upload. Both numbers are equal when nothing has changed.</summary>
    int firstChangedRow, changedRowsEnd;

    /// <summary>True to drop the copy in memory after the next upload.</summary>
    bool dropCopy;

    public Texture2D(int width, int height, TextureFormat format = TextureFormat.Rgba32, bool mips = false)
    {
        if (format == TextureFormat.Depth) throw new ArgumentException("Only a render texture can hold depth.", nameof(format));
        HasMips = mips;
        Reset(width, height, format);
    }

    public static Texture2D White => field ??= Plain("white", Color.White);
    public static Texture2D Black => field ??= Plain("black", Color.Black);
    public static Texture2D Grey => field ??= Plain("grey", Color.Grey);

    /// <summary>A normal map for a flat surface.</summary>
    public static Texture2D Flat => field ??= Plain("flat", new(0.5f, 0.5f, 1f));

    /// <summary>Returns the built-in texture that asset files call "white", "black", "grey" or "flat". Null for any other name.</summary>
    internal static Texture2D? Named(string name) => name switch
    {
        "white" => White,
        "black" => Black,
        "grey" => Grey,
        "flat" => Flat,
        _ => null,
    };

    /// <summary>
    /// The texels of the most detailed mip level, row by row from the bottom. If the copy in memory was dropped, they are read back from
    /// the graphics card.
    /// </summary>
    public Span<byte> Pixels => (pixels ??= ReadBack()).AsSpan(0, Size);

    /// <summary>Decodes a PNG, JPEG or WebP picture. When the file is damaged, logs an error with the name and returns null.</summary>
    /// <param name="keepCopy">True to keep the texels in memory for reading and changing.</param>
    public static Texture2D? Decode(ReadOnlySpan<byte> file, string name, bool mips = false, bool keepCopy = false)
    {
        if (PictureFile.Read(file) is not { } picture)
        {
            Log.Error($"The picture '{name}' cannot be read: it is not a valid PNG, JPEG or WebP file.");
            return null;
        }
        var texture = new Texture2D(picture, mips) { Name = name };
        texture.Apply(dropCopy: !keepCopy);
        return texture;
    }

    /// <summary>Creates a texture with the pixels of a decoded picture.</summary>
    internal Texture2D(PictureFile.Picture picture, bool mips)
    {
        (Width, Height, HasMips, pixels) = (picture.Width, picture.Height, mips, picture.Pixels);
    }

    /// <summary>
    /// Returns true when the file appears to be a picture whose sides are not longer than <paramref name="maxSize"/> pixels.
    /// </summary>
    public static bool CanLoad(ReadOnlySpan<byte> file, int maxSize = MaxSize) => PictureFile.IsPicture(file, maxSize);

    /// <summary>
    /// Replaces content and size by those of a picture file. Returns false and changes nothing when the file cannot be used.
    /// </summary>
    /// <param name="maxSize">
    /// Longest allowed side in pixels. Larger pictures are refused, because a small file from an unknown source can unpack to gigabytes.
    /// </param>
    /// <param name="shownSize">Longest side in pixels that is needed on the screen. Larger pictures are scaled down to save memory.</param>
    public bool LoadImage(ReadOnlySpan<byte> file, int maxSize = MaxSize, int shownSize = MaxSize)
    {
        if (PictureFile.Read(file, maxSize, shownSize) is not { } picture) return false;
        Width = picture.Width;
        Height = picture.Height;
        Format = TextureFormat.Rgba32;
        pixels = picture.Pixels;
        Apply();
        return true;
    }

    public byte[] EncodePng() => PictureFile.WritePng(this);

    /// <summary>Clears the texture and changes its size and format.</summary>
    public void Reset(int width, int height, TextureFormat format)
    {
        CheckSize(width, height);
        (Width, Height, Format) = (width, height, format);
        pixels = ArrayPool<byte>.Shared.Rent(Size);
        Pixels.Clear();
    }

    public Color GetPixel(int x, int y) => Format.Read(Pixels, Index(x, y));
    public void SetPixel(int x, int y, Color color) => Format.Write(Pixels, Index(x, y), color);

    public Color[] GetPixels()
    {
        var colors = new Color[Width * Height];
        ReadOnlySpan<byte> source = Pixels;
        for (var i = 0; i < colors.Length; i++) colors[i] = Format.Read(source, i);
        return colors;
    }

    /// <summary>Sets all texels, row by row from the bottom.</summary>
    public void SetPixels(ReadOnlySpan<Color> colors)
    {
        if (colors.Length != Width * Height)
            throw new ArgumentException($"{colors.Length} colours do not fill a texture of {Width} x {Height}.");
        var target = Pixels;
        for (var i = 0; i < colors.Length; i++) Format.Write(target, i, colors[i]);
    }

    /// <summary>
    /// Copies a part of the active render target to this texture, starting at (x, y). All positions are in pixels from the bottom left.
    /// </summary>
    public void ReadPixels(int sourceX, int sourceY, int width, int height, int x = 0, int y = 0)
    {
        var fits = x >= 0 && y >= 0 && x + width <= Width && y + height <= Height;
        if (!fits) throw new ArgumentException($"{width} x {height} pixels at ({x}, {y}) do not fit into a texture of {Width} x {Height}.");
        if (GlDevice.Current is not { } device) return;
        var target = Pixels[(Index(x, y) * Format.BytesPerPixel())..];
        device.ReadTarget(RenderTexture.Active, sourceX, sourceY, width, height, Format, target, stride: Width);
    }

    /// <summary>Makes all changes visible, by uploading them to the graphics card before the texture is next drawn.</summary>
    /// <param name="dropCopy">True to free the copy in memory after the upload.</param>
    public void Apply(bool dropCopy = false)
    {
        this.dropCopy = dropCopy;
        ApplyRows(0, Height);
    }

    /// <summary>Like <see cref="Apply"/> for some rows only, which is faster for small changes in a large texture.</summary>
    public void ApplyRows(int first, int count)
    {
        var end = first + count;
        var hasNoChanges = firstChangedRow == changedRowsEnd;
        firstChangedRow = hasNoChanges ? first : Math.Min(firstChangedRow, first);
        changedRowsEnd = hasNoChanges ? end : Math.Max(changedRowsEnd, end);
        GlDevice.InvalidateMaterials();
    }

    /// <summary>Uploads the changed rows and returns the texture on the graphics card. Creates it first if necessary.</summary>
    internal override GlTexture Upload(GlDevice device)
    {
        // After a change of size or format, the texture on the graphics card has to be replaced.
        if (gpu is null || !gpu.Fits(Width, Height, Format))
        {
            gpu?.Dispose();
            gpu = new(device, Width, Height, Format, MipCount);
            firstChangedRow = 0;
            changedRowsEnd = Height;
        }
        // When the copy in memory was dropped, there is nothing to upload.
        if (firstChangedRow < changedRowsEnd && pixels is not null)
        {
            gpu.Write(pixels, firstChangedRow, changedRowsEnd - firstChangedRow);
            firstChangedRow = changedRowsEnd = 0;
            if (dropCopy) DropCopy();
        }
        // SkippedMipLevels is the number of the largest mip levels to leave out. Always keep at least the smallest level.
        gpu.Sample(Filter, Wrap, firstLevel: Math.Min(SkippedMipLevels, MipCount - 1));
        return gpu;
    }

    protected override void OnRelease()
    {
        gpu?.Dispose();
        gpu = null;
        pixels = null;
        GlDevice.InvalidateMaterials();
    }

    /// <summary>Number of bytes of all texels. <see cref="pixels"/> can be longer.</summary>
    int Size => Width * Height * Format.BytesPerPixel();

    /// <summary>Returns the index of a texel. Positions outside of the texture count as the nearest one inside.</summary>
    int Index(int x, int y) => Math.Clamp(y, 0, Height - 1) * Width + Math.Clamp(x, 0, Width - 1);

    /// <summary>Copies the texels from the graphics card to a new array.</summary>
    byte[] ReadBack()
    {
        var read = ArrayPool<byte>.Shared.Rent(Size);
        gpu?.Read(read);
        return read;
    }

    void DropCopy()
    {
        ArrayPool<byte>.Shared.Return(pixels!);
        pixels = null;
    }

    static Texture2D Plain(string name, Color color)
    {
        var texture = new Texture2D(1, 1) { Name = name };
        texture.SetPixel(0, 0, color);
        texture.Apply();
        return texture;
    }
}
