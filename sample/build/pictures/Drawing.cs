using SkiaSharp;
using Svg.Skia;

namespace Trelm.Sample.Build;

/// <summary>Converts vector drawings (SVG) to PNG pictures.</summary>
static class Drawing
{
    /// <summary>Draws a picture with one pixel for each unit of the drawing.</summary>
    public static byte[] ToPng(byte[] svg)
    {
        using var drawing = new SKSvg();
        if (drawing.Load(new MemoryStream(svg)) is not { } picture) throw new InvalidDataException("this is not a valid SVG drawing");
        var colors = SKColorSpace.CreateSrgb();
        using var drawn = picture.ToBitmap(SKColors.Transparent, scaleX: 1f, scaleY: 1f, SKColorType.Rgba8888, SKAlphaType.Unpremul, colors)
            ?? throw new InvalidDataException("the drawing is empty");
        return PngFile.Write(drawn);
    }
}
