using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>Reads and writes single texels in every texture format. An index counts texels, not bytes.</summary>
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

    public static Color Read(this TextureFormat format, ReadOnlySpan<byte> texels, int index)
    {
        var at = texels[(index * format.BytesPerPixel())..];
        switch (format)
        {
            case TextureFormat.R8: return new(at[0] / 255f, 0f, 0f);
            case TextureFormat.Alpha8: return new(1f, 1f, 1f, at[0] / 255f);
            case TextureFormat.Rgb24: return new(at[0] / 255f, at[1] / 255f, at[2] / 255f);
            case TextureFormat.RgbaFloat: return MemoryMarshal.Read<Vector4>(at);
            case TextureFormat.RgbaHalf:
                var halves = MemoryMarshal.Cast<byte, Half>(at);
                return new((float)halves[0], (float)halves[1], (float)halves[2], (float)halves[3]);
            case TextureFormat.Rgb565:
                var packed = MemoryMarshal.Read<ushort>(at);
                return new((packed >> 11) / 31f, (packed >> 5 & 63) / 63f, (packed & 31) / 31f);
            case TextureFormat.Argb1555:
                packed = MemoryMarshal.Read<ushort>(at);
                return new((packed >> 10 & 31) / 31f, (packed >> 5 & 31) / 31f, (packed & 31) / 31f, packed >> 15);
            default: return new(at[0] / 255f, at[1] / 255f, at[2] / 255f, at[3] / 255f);
        }
    }

    public static void Write(this TextureFormat format, Span<byte> texels, int index, Color color)
    {
        var at = texels[(index * format.BytesPerPixel())..];
        switch (format)
        {
            case TextureFormat.R8: at[0] = (byte)Scale(color.R, 255); break;
            case TextureFormat.Alpha8: at[0] = (byte)Scale(color.A, 255); break;
            case TextureFormat.RgbaFloat: MemoryMarshal.Write(at, (Vector4)color); break;
            case TextureFormat.RgbaHalf:
                var halves = MemoryMarshal.Cast<byte, Half>(at);
                (halves[0], halves[1], halves[2], halves[3]) = ((Half)color.R, (Half)color.G, (Half)color.B, (Half)color.A);
                break;
            case TextureFormat.Rgb565:
                MemoryMarshal.Write(at, (ushort)(Scale(color.R, 31) << 11 | Scale(color.G, 63) << 5 | Scale(color.B, 31)));
                break;
            case TextureFormat.Argb1555:
                MemoryMarshal.Write(at, (ushort)((color.A >= 0.5f ? 1 << 15 : 0) | Scale(color.R, 31) << 10 | Scale(color.G, 31) << 5 | Scale(color.B, 31)));
                break;
            default:
                (at[0], at[1], at[2]) = ((byte)Scale(color.R, 255), (byte)Scale(color.G, 255), (byte)Scale(color.B, 255));
                if (format == TextureFormat.Rgba32) at[3] = (byte)Scale(color.A, 255);
                break;
        }
    }

    static int Scale(float value, int most) => (int)MathF.Round(Maths.Clamp01(value) * most);
}
