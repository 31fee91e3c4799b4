using System.Globalization;

namespace Trelm.Foundation;

public static partial class MiscUtil
{
    /// <summary>Converts hexadecimal digits without a prefix to a colour. Any other text throws an exception.</summary>
    public static Color HexToColor(string hex, bool hasAlpha) =>
        HexToColor(uint.Parse(hex, NumberStyles.HexNumber, CultureInfo.InvariantCulture), hasAlpha);

    /// <summary>Converts 0xRRGGBBAA to a colour, or 0xRRGGBB to an opaque one.</summary>
    public static Color HexToColor(uint hex, bool hasAlpha)
    {
        if (!hasAlpha) hex = (hex << 8) | 255;
        var red = hex >> 24;
        var green = (hex >> 16) & 255;
        var blue = (hex >> 8) & 255;
        var alpha = hex & 255;
        return new(red / 255f, green / 255f, blue / 255f, alpha / 255f);
    }

    /// <summary>Returns a colour as eight upper-case hexadecimal digits, RRGGBBAA.</summary>
    public static string ColorToHexString(Color clr)
    {
        return $"{Bits(clr.R):X2}{Bits(clr.G):X2}{Bits(clr.B):X2}{Bits(clr.A):X2}";

        static byte Bits(float channel) => (byte)(Maths.Clamp01(channel) * 255f);
    }

    /// <summary>
    /// Returns a random colour whose luminance is between two limits from 0 to 1. The search never ends if no colour has such a luminance.
    /// </summary>
    public static Color RandomColor(float minLum, float maxLum)
    {
        while (true)
        {
            var color = Color.FromHsv(RandomSource.Value, RandomSource.Value, RandomSource.Value);
            // The eye sees green much brighter than red, and red brighter than blue.
            var luminance = 0.299f * color.R + 0.587f * color.G + 0.114f * color.B;
            if (luminance >= minLum && luminance <= maxLum) return color;
        }
    }
}
