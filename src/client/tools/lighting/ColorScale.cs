namespace Trelm.Tools;

/// <summary>
/// Describes how a colour changes over the day: its hue, saturation and value at noon, dusk, night and dawn, each as a multiple of the one
/// at noon.
/// </summary>
sealed class ColorScale
{
    /// <summary>Indices of the four times of the day in <see cref="H"/>, <see cref="S"/> and <see cref="V"/>.</summary>
    public const int Noon = 0, Dusk = 1, Night = 2, Dawn = 3;

    /// <summary>Number of times of the day for which the colour is configured.</summary>
    public const int TimesOfDay = 4;

    /// <summary>
    /// The hue, the saturation and the value of the colour at each of the four times of the day, as multiples of those at noon.
    /// </summary>
    public readonly float[] H = new float[TimesOfDay], S = new float[TimesOfDay], V = new float[TimesOfDay];

    /// <summary>Computes the hue, saturation and value at each time of the day as multiples of those at noon.</summary>
    public void Set(Color noon, Color dusk, Color night, Color dawn)
    {
        var reference = noon.ToHsv();
        for (var time = Noon; time < TimesOfDay; time++)
        {
            var color = time switch { Noon => noon, Dusk => dusk, Night => night, _ => dawn };
            var hsv = color.ToHsv();
            H[time] = GetRatio(hsv.Hue, reference.Hue);
            S[time] = GetRatio(hsv.Saturation, reference.Saturation);
            V[time] = GetRatio(hsv.Value, reference.Value);
        }
    }

    /// <summary>Returns the colour between two times of the day, for a given colour at noon.</summary>
    /// <param name="from">The earlier time: <see cref="Noon"/>, <see cref="Dusk"/>, <see cref="Night"/> or <see cref="Dawn"/>.</param>
    /// <param name="to">The later time, which is one of the same four.</param>
    /// <param name="factor">How much of the time between both has passed, from 0 to 1.</param>
    public Color Blend(Color noon, int from, int to, float factor)
    {
        var (hue, saturation, value) = noon.ToHsv();
        return Color.Lerp(At(from), At(to), factor);

        // Limit the saturation to 1, because a higher one would make a colour channel negative.
        Color At(int time) => Color.FromHsv(hue * H[time], MathF.Min(1f, saturation * S[time]), value * V[time]);
    }

    /// <summary>Returns a value as a multiple of another one, or 0 if this other one is 0.</summary>
    public static float GetRatio(float value, float reference) => reference == 0f ? 0f : value / reference;
}
