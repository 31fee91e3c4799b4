using System.Globalization;

namespace Trelm.Engine;

/// <summary>A colour with the channels red, green, blue and alpha, which go from 0 to 1 in gamma space.</summary>
public struct Color(float r, float g, float b, float a = 1f) : IEquatable<Color>
{
    public float R = r, G = g, B = b, A = a;

    public static Color White => new(1f, 1f, 1f);
    public static Color Black => new(0f, 0f, 0f);
    public static Color Clear => new(0f, 0f, 0f, 0f);
    public static Color Red => new(1f, 0f, 0f);
    public static Color Green => new(0f, 1f, 0f);
    public static Color Blue => new(0f, 0f, 1f);
    public static Color Yellow => new(1f, 0.92156863f, 0.015686275f);
    public static Color Grey => new(0.5f, 0.5f, 0.5f);

    /// <summary>Makes a colour from its hue, saturation and value, each from 0 to 1.</summary>
    public static Color FromHsv(float hue, float saturation, float value)
    {
        // The colour circle has six sectors, which begin at red (0), yellow (1), green (2), cyan (3), blue (4) and magenta (5). Red begins
        // to fall at yellow, green at cyan, and blue at magenta.
        var sector = Maths.Repeat(hue, 1f) * 6f;
        return new(Channel(fallsAt: 1f), Channel(fallsAt: 3f), Channel(fallsAt: 5f));

        // Returns the value of the channel that begins to fall at a sector. It falls during this sector, is at its lowest during the next
        // two, rises during the fourth, and has its full value during the last two.
        float Channel(float fallsAt)
        {
            var sectorsSinceFall = (6f - fallsAt + sector) % 6f;
            var loss = Math.Clamp(MathF.Min(sectorsSinceFall, 4f - sectorsSinceFall), 0f, 1f);
            return value - value * saturation * loss;
        }
    }

    /// <summary>Returns the hue, saturation and value of this colour, each from 0 to 1. The hue of a grey is 0.</summary>
    public readonly (float Hue, float Saturation, float Value) ToHsv()
    {
        var most = MathF.Max(R, MathF.Max(G, B));
        var range = most - MathF.Min(R, MathF.Min(G, B));
        if (range == 0f) return (0f, 0f, most);
        // The colour circle has six sectors, which begin at red, yellow, green, cyan, blue and magenta. The strongest channel tells whether
        // the colour is near red (0), green (2) or blue (4), and the difference of the other two tells how far it is from there.
        float sector;
        if (most == R) sector = (G - B) / range;
        else if (most == G) sector = 2f + (B - R) / range;
        else sector = 4f + (R - G) / range;
        return (Maths.Repeat(sector / 6f, 1f), range / most, most);
    }

    /// <summary>Reads "RRGGBB" or "RRGGBBAA", with or without a leading '#'.</summary>
    public static bool TryParse(ReadOnlySpan<char> text, out Color color)
    {
        color = default;
        text = text.TrimStart('#');
        if (text.Length is not (6 or 8)) return false;
        if (!uint.TryParse(text, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var bits)) return false;
        var hasAlpha = text.Length == 8;
        if (!hasAlpha) bits = bits << 8 | 255;
        color = new((bits >> 24) / 255f, (bits >> 16 & 255) / 255f, (bits >> 8 & 255) / 255f, (bits & 255) / 255f);
        return true;
    }

    public static Color Lerp(Color from, Color to, float factor) => Maths.Lerp((Vector4)from, to, factor);

    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);
    public static Color operator *(Color a, float b) => new(a.R * b, a.G * b, a.B * b, a.A * b);

    public static implicit operator Vector4(Color c) => new(c.R, c.G, c.B, c.A);
    public static implicit operator Color(Vector4 v) => new(v.X, v.Y, v.Z, v.W);

    public readonly bool Equals(Color other) => R == other.R && G == other.G && B == other.B && A == other.A;
    public override readonly bool Equals(object? obj) => obj is Color other && Equals(other);
    public override readonly int GetHashCode() => HashCode.Combine(R, G, B, A);
    public static bool operator ==(Color a, Color b) => a.Equals(b);
    public static bool operator !=(Color a, Color b) => !a.Equals(b);

    public override readonly string ToString() =>
        string.Create(CultureInfo.InvariantCulture, $"({R:0.###}, {G:0.###}, {B:0.###}, {A:0.###})");
}
