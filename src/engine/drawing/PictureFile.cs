using System.Buffers;
using SkiaSharp;

namespace Trelm.Engine;

/// <summary>
/// Reads and writes picture files. Files start with the top row of the picture and textures with the bottom row, so the rows are reversed.
/// </summary>
static class PictureFile
{
    /// <param name="Pixels">Rented from the shared array pool, so the array can be longer than the picture.</param>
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
        Flip(pixels.AsSpan(0, info.BytesSize), info.RowBytes);
        return new(info.Width, info.Height, pixels);
    }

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
        Flip(rows, info.RowBytes);
        fixed (byte* start = rows)
        {
            using var pixmap = new SKPixmap(info, (nint)start);
            using var encoded = pixmap.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.Sub, 6));
            return encoded!.ToArray();
        }
    }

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

    static void Flip(Span<byte> pixels, int row)
    {
        Span<byte> buffer = new byte[row];
        for (int low = 0, high = pixels.Length - row; low < high; low += row, high -= row)
        {
            var bottom = pixels.Slice(low, row);
            var top = pixels.Slice(high, row);
            bottom.CopyTo(buffer);
            top.CopyTo(bottom);
            buffer.CopyTo(top);
        }
    }
}
