namespace Trelm.Tools;

/// <summary>How a colour changes over the day: hue, saturation and value at noon, dusk, night and dawn, as multiples of those at noon.</summary>
sealed class ColorScale
{
    public const int Noon = 0, Dusk = 1, Night = 2, Dawn = 3, Hours = 4;

    public readonly float[] H = new float[Hours], S = new float[Hours], V = new float[Hours];

    public void Set(Color noon, Color dusk, Color night, Color dawn)
    {
        var reference = noon.ToHsv();
        for (var hour = Noon; hour < Hours; hour++)
        {
            var key = (hour switch { Noon => noon, Dusk => dusk, Night => night, _ => dawn }).ToHsv();
            (H[hour], S[hour], V[hour]) = (Share(key.Hue, reference.Hue), Share(key.Saturation, reference.Saturation), Share(key.Value, reference.Value));
        }
    }

    /// <summary>The colour between two hours.</summary>
    public Color Blend(Color noon, int from, int to, float factor)
    {
        var (hue, saturation, value) = noon.ToHsv();
        return Color.Lerp(At(from), At(to), factor);

        // there is nothing purer than pure: more would make a channel negative
        Color At(int hour) => Color.FromHsv(hue * H[hour], MathF.Min(1f, saturation * S[hour]), value * V[hour]);
    }

    public static float Share(float value, float whole) => whole == 0f ? 0f : value / whole;
}
