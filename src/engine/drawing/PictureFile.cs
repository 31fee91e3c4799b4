using System.Buffers;
using SkiaSharp;

namespace Trelm.Engine;

/// <summary>
/// Reads and writes picture files. Files start with the top row of the picture and textures with the bottom row, so the rows are reversed.
/// </summary>
static class PictureFile
{
    /// <summary>A decoded picture with four bytes per pixel.</summary>
    /// <param name="Pixels">
    /// The rows from bottom to top. The array comes from the shared array pool, so it can be longer than needed.
    /// </param>
    public readonly record struct Picture(int Width, int Height, byte[] Pixels);

    /// <summary>
    /// Returns true when the file is a picture whose sides are not longer than the given size. Its pixels are not decoded.
    /// </summary>
    public static bool IsPicture(ReadOnlySpan<byte> file, int maxSize)
    {
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data);
        return codec is not null && Math.Max(codec.Info.Width, codec.Info.Height) <= maxSize;
    }

    /// <summary>Decodes a picture, or returns null when the file is damaged or too large.</summary>
    /// <param name="maxSize">Longest allowed side in pixels. Larger pictures are not read.</param>
    /// <param name="shownSize">Longest side of the result in pixels. Larger pictures are scaled down.</param>
    public static unsafe Picture? Read(ReadOnlySpan<byte> file, int maxSize = Texture.MaxSize, int shownSize = Texture.MaxSize)
    {
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data);
        if (codec is null || Math.Max(codec.Info.Width, codec.Info.Height) > maxSize) return null;
        var info = new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        var pixels = ArrayPool<byte>.Shared.Rent(info.BytesSize);
        fixed (byte* start = pixels)
            if (codec.GetPixels(info, (nint)start) != SKCodecResult.Success) return null;
        if (Math.Max(info.Width, info.Height) > shownSize) pixels = Shrink(ref info, pixels, shownSize);
        // Picture files begin with the top row, textures with the bottom row.
        Flip(pixels.AsSpan(0, info.BytesSize), info.RowBytes);
        return new(info.Width, info.Height, pixels);
    }

    /// <summary>Returns the content of a PNG file with the picture of a texture.</summary>
    public static unsafe byte[] WritePng(Texture2D texture)
    {
        var info = new SKImageInfo(texture.Width, texture.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        byte[] rows;
        if (texture.Format == TextureFormat.Rgba32) rows = texture.Pixels.ToArray();
        else
        {
            rows = new byte[info.BytesSize];
            ReadOnlySpan<byte> source = texture.Pixels;
            for (var i = 0; i < texture.Width * texture.Height; i++) TextureFormat.Rgba32.Write(rows, i, texture.Format.Read(source, i));
        }
        // Textures begin with the bottom row, picture files with the top row.
        Flip(rows, info.RowBytes);
        fixed (byte* start = rows)
        {
            using var pixmap = new SKPixmap(info, (nint)start);
            using var encoded = pixmap.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.Sub, zLibLevel: 6));
            return encoded!.ToArray();
        }
    }

    /// <summary>
    /// Scales a picture down, so that its longer side has the given size, and updates its description in <paramref name="info"/>. The old
    /// array goes back to the pool.
    /// </summary>
    static unsafe byte[] Shrink(ref SKImageInfo info, byte[] pixels, int size)
    {
        var scale = (float)size / Math.Max(info.Width, info.Height);
        var smallInfo = info.WithSize(Math.Max(1, (int)(info.Width * scale)), Math.Max(1, (int)(info.Height * scale)));
        var small = ArrayPool<byte>.Shared.Rent(smallInfo.BytesSize);
        fixed (byte* from = pixels, to = small)
        {
            using SKPixmap large = new(info, (nint)from), target = new(smallInfo, (nint)to);
            large.ScalePixels(target, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        }
        ArrayPool<byte>.Shared.Return(pixels);
        info = smallInfo;
        return small;
    }

    /// <summary>
    /// Reverses the order of the rows, by exchanging the first with the last, the second with the last but one, and so on.
    /// </summary>
    static void Flip(Span<byte> pixels, int rowLength)
    {
        Span<byte> buffer = new byte[rowLength];
        var low = 0;
        var high = pixels.Length - rowLength;
        while (low < high)
        {
            var lowRow = pixels.Slice(low, rowLength);
            var highRow = pixels.Slice(high, rowLength);
            lowRow.CopyTo(buffer);
            highRow.CopyTo(lowRow);
            buffer.CopyTo(highRow);
            low += rowLength;
            high -= rowLength;
        }
    }
}
