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
        using var drawn = picture.ToBitmap(SKColors.Transparent, 1f, 1f, SKColorType.Rgba8888, SKAlphaType.Unpremul, SKColorSpace.CreateSrgb()) ?? throw new InvalidDataException("it is empty");
        return PngFile.Write(drawn);
    }
}
