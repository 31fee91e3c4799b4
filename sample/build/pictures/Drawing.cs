using SkiaSharp;
using Svg.Skia;

namespace Trelm.Sample.Build;

/// <summary>Turns vector drawings into pictures.</summary>
static class Drawing
{
    /// <summary>One pixel for each unit of the drawing.</summary>
    public static byte[] ToPng(byte[] svg)
    {
        using var drawing = new SKSvg();
        if (drawing.Load(new MemoryStream(svg)) is not { } picture) throw new InvalidDataException("it is no drawing");
        using var output = new MemoryStream();
        picture.ToImage(output, SKColors.Transparent, SKEncodedImageFormat.Png, 100, 1f, 1f, SKColorType.Rgba8888, SKAlphaType.Unpremul, SKColorSpace.CreateSrgb());
        return output.ToArray();
    }
}
