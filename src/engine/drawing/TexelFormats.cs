using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>Reads and writes single texels in every texture format. Indices count texels, not bytes.</summary>
static class TexelFormats
{
    public static int BytesPerPixel(this TextureFormat format) => format switch
    {
        TextureFormat.R8 or TextureFormat.Alpha8 => 1,
        TextureFormat.Rgb565 or TextureFormat.Argb1555 => 2,
        TextureFormat.Rgb24 => 3,
        TextureFormat.RgbaHalf => 8,
        TextureFormat.RgbaFloat => 16,
        _ => 4,
    };

    /// <summary>
    /// Returns the colour of a texel. Formats without colour give white, and formats without alpha give an opaque colour.
    /// </summary>
    public static Color Read(this TextureFormat format, ReadOnlySpan<byte> texels, int index)
    {
        var texel = texels[(index * format.BytesPerPixel())..];
        switch (format)
        {
            case TextureFormat.R8: return new(texel[0] / 255f, 0f, 0f);
            case TextureFormat.Alpha8: return new(1f, 1f, 1f, texel[0] / 255f);
            case TextureFormat.Rgb24: return new(texel[0] / 255f, texel[1] / 255f, texel[2] / 255f);
            case TextureFormat.RgbaFloat: return MemoryMarshal.Read<Vector4>(texel);
            case TextureFormat.RgbaHalf:
                var halves = MemoryMarshal.Cast<byte, Half>(texel);
                return new((float)halves[0], (float)halves[1], (float)halves[2], (float)halves[3]);
            case TextureFormat.Rgb565:
                var packed = MemoryMarshal.Read<ushort>(texel);
                return new((packed >> 11) / 31f, (packed >> 5 & 63) / 63f, (packed & 31) / 31f);
            case TextureFormat.Argb1555:
                packed = MemoryMarshal.Read<ushort>(texel);
                return new((packed >> 10 & 31) / 31f, (packed >> 5 & 31) / 31f, (packed & 31) / 31f, packed >> 15);
            default: return new(texel[0] / 255f, texel[1] / 255f, texel[2] / 255f, texel[3] / 255f);
        }
    }

    /// <summary>Sets the colour of a texel, as exactly as the format allows it.</summary>
    public static void Write(this TextureFormat format, Span<byte> texels, int index, Color color)
    {
        var texel = texels[(index * format.BytesPerPixel())..];
        switch (format)
        {
            case TextureFormat.R8: texel[0] = (byte)ToInteger(color.R, 255); break;
            case TextureFormat.Alpha8: texel[0] = (byte)ToInteger(color.A, 255); break;
            case TextureFormat.RgbaFloat: MemoryMarshal.Write(texel, (Vector4)color); break;
            case TextureFormat.RgbaHalf:
                var halves = MemoryMarshal.Cast<byte, Half>(texel);
                halves[0] = (Half)color.R;
                halves[1] = (Half)color.G;
                halves[2] = (Half)color.B;
                halves[3] = (Half)color.A;
                break;
            case TextureFormat.Rgb565:
                var rgb565 = ToInteger(color.R, 31) << 11 | ToInteger(color.G, 63) << 5 | ToInteger(color.B, 31);
                MemoryMarshal.Write(texel, (ushort)rgb565);
                break;
            case TextureFormat.Argb1555:
                var alpha = color.A >= 0.5f ? 1 : 0;
                var argb1555 = alpha << 15 | ToInteger(color.R, 31) << 10 | ToInteger(color.G, 31) << 5 | ToInteger(color.B, 31);
                MemoryMarshal.Write(texel, (ushort)argb1555);
                break;
            default:
                texel[0] = (byte)ToInteger(color.R, 255);
                texel[1] = (byte)ToInteger(color.G, 255);
                texel[2] = (byte)ToInteger(color.B, 255);
                if (format == TextureFormat.Rgba32) texel[3] = (byte)ToInteger(color.A, 255);
                break;
        }
    }

    /// <summary>Converts a channel from the range 0 to 1 to an integer from 0 to <paramref name="max"/>.</summary>
    static int ToInteger(float value, int max) => (int)MathF.Round(Maths.Clamp01(value) * max);
}
