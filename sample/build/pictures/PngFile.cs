using SkiaSharp;

namespace Trelm.Sample.Build;

/// <summary>Writes pictures as PNG files. They have four bytes for each pixel, and colours that are not premultiplied by alpha.</summary>
static class PngFile
{
    const int Alpha = 3, Channels = 4;

    /// <summary>
    /// Writes a picture, and first gives the transparent pixels around each shape the colour of the shape. When a picture is drawn larger,
    /// neighbouring pixels are blended, and black ones would leave a dark rim.
    /// </summary>
    public static byte[] Write(SKBitmap picture)
    {
        var (width, height) = (picture.Width, picture.Height);
        var pixels = picture.GetPixelSpan();
        for (var at = 0; at < width * height; at++)
        {
            if (pixels[at * Channels + Alpha] > 0) continue;
            for (var channel = 0; channel < Alpha; channel++) pixels[at * Channels + channel] = AverageAround(pixels, at, channel);
        }
        return picture.Encode(SKEncodedImageFormat.Png, 100).ToArray();

        // Returns the average colour of the neighbouring pixels, weighted by their alpha, so transparent ones do not count.
        byte AverageAround(ReadOnlySpan<byte> pixels, int at, int channel)
        {
            int sum = 0, weight = 0;
            for (var y = Math.Max(0, at / width - 1); y <= Math.Min(height - 1, at / width + 1); y++)
                for (var x = Math.Max(0, at % width - 1); x <= Math.Min(width - 1, at % width + 1); x++)
                {
                    var near = (y * width + x) * Channels;
                    sum += pixels[near + channel] * pixels[near + Alpha];
                    weight += pixels[near + Alpha];
                }
            return (byte)(weight > 0 ? sum / weight : 0);
        }
    }
}
