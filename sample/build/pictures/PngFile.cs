using SkiaSharp;

namespace Trelm.Sample.Build;

/// <summary>Writes finished pictures of four bytes a pixel, with colours that are not multiplied by their alpha.</summary>
static class PngFile
{
    const int Alpha = 3, Channels = 4;

    /// <summary>Gives the clear pixels around each shape the shape's colour: where a picture is enlarged they blend, and black ones would leave a dark rim.</summary>
    public static byte[] Write(SKBitmap picture)
    {
        var (width, height) = (picture.Width, picture.Height);
        var pixels = picture.GetPixelSpan();
        for (var at = 0; at < width * height; at++)
        {
            if (pixels[at * Channels + Alpha] > 0) continue;
            for (var channel = 0; channel < Alpha; channel++) pixels[at * Channels + channel] = Around(pixels, at, channel);
        }
        return picture.Encode(SKEncodedImageFormat.Png, 100).ToArray();

        // clear neighbours have no weight, whatever they were given
        byte Around(ReadOnlySpan<byte> pixels, int at, int channel)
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
