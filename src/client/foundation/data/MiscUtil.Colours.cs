using System.Globalization;

namespace Trelm.Foundation;

public static partial class MiscUtil
{
    /// <summary>Reads hexadecimal digits without a prefix; fails for any other text.</summary>
    public static Color HexToColor(string hex, bool hasAlpha) =>
        HexToColor(uint.Parse(hex, NumberStyles.HexNumber, CultureInfo.InvariantCulture), hasAlpha);

    /// <summary>Reads 0xRRGGBBAA, or 0xRRGGBB as an opaque colour.</summary>
    public static Color HexToColor(uint hex, bool hasAlpha)
    {
        if (!hasAlpha) hex = hex << 8 | 255;
        return new((hex >> 24) / 255f, (hex >> 16 & 255) / 255f, (hex >> 8 & 255) / 255f, (hex & 255) / 255f);
    }

    /// <summary>Eight upper-case digits, RRGGBBAA.</summary>
    public static string ColorToHexString(Color clr)
    {
        return $"{Bits(clr.R):X2}{Bits(clr.G):X2}{Bits(clr.B):X2}{Bits(clr.A):X2}";

        static byte Bits(float channel) => (byte)(Maths.Clamp01(channel) * 255f);
    }

    /// <summary>Draws colours until one's luminance lies in the band, which must be one that colours have.</summary>
    public static Color RandomColor(float minLum, float maxLum)
    {
        while (true)
        {
            var color = Color.FromHsv(RandomSource.Value, RandomSource.Value, RandomSource.Value);
            var luminance = 0.299f * color.R + 0.587f * color.G + 0.114f * color.B;
            if (luminance >= minLum && luminance <= maxLum) return color;
        }
    }
}
