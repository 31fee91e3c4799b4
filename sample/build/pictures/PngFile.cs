using SkiaSharp;

namespace Trelm.Sample.Build;

/// <summary>
/// Writes pictures as PNG files. The pictures have four bytes for each pixel, and their colours are not multiplied by alpha.
/// </summary>
static class PngFile
{
    /// <summary>Number of bytes of a pixel: red, green, blue and alpha.</summary>
    const int Channels = 4;

    /// <summary>Index of the alpha value among the bytes of a pixel.</summary>
    const int Alpha = 3;

    /// <summary>
    /// Returns a picture as a PNG file. Before this, transparent pixels beside a shape get the colour of the shape. When a picture is drawn
    /// larger, neighbouring pixels are blended, and black pixels would give the shape a dark rim.
    /// </summary>
    public static byte[] Write(SKBitmap picture)
    {
        var (width, height) = (picture.Width, picture.Height);
        var pixels = picture.GetPixelSpan();
        for (var index = 0; index < width * height; index++)
        {
            if (pixels[index * Channels + Alpha] > 0) continue;
            for (var channel = 0; channel < Alpha; channel++)
                pixels[index * Channels + channel] = AverageAround(pixels, width, height, index, channel);
        }
        return picture.Encode(SKEncodedImageFormat.Png, quality: 100).ToArray();
    }

    /// <summary>Returns the average of a colour channel in the neighbouring pixels. Transparent pixels have no weight.</summary>
    static byte AverageAround(ReadOnlySpan<byte> pixels, int width, int height, int index, int channel)
    {
        int sum = 0, weight = 0;
        var (row, column) = Math.DivRem(index, width);
        for (var y = Math.Max(0, row - 1); y <= Math.Min(height - 1, row + 1); y++)
            for (var x = Math.Max(0, column - 1); x <= Math.Min(width - 1, column + 1); x++)
            {
                var neighbour = (y * width + x) * Channels;
                sum += pixels[neighbour + channel] * pixels[neighbour + Alpha];
                weight += pixels[neighbour + Alpha];
            }
        return (byte)(weight > 0 ? sum / weight : 0);
    }
}
