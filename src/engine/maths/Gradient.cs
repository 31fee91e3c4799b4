namespace Trelm.Engine;

/// <summary>
/// A colour gradient over the range 0 to 1, with separate keys for colour and alpha. Shared by reference like a <see cref="Curve"/>.
/// </summary>
public sealed class Gradient
{
    /// <summary>The colour at a time from 0 to 1. Its alpha is not used.</summary>
    public record struct ColorKey(Color Color, float Time);

    /// <summary>The alpha at a time from 0 to 1.</summary>
    public record struct AlphaKey(float Alpha, float Time);

    /// <summary>The colour keys, sorted by time.</summary>
    public List<ColorKey> Colors = [];

    /// <summary>The alpha keys, sorted by time.</summary>
    public List<AlphaKey> Alphas = [];

    /// <summary>
    /// True for steps instead of a blend. The colour of a key then fills the range from the previous key up to its own time.
    /// </summary>
    public bool Fixed;

    /// <summary>Returns the colour at a time from 0 to 1. Without colour keys it is white, and without alpha keys it is opaque.</summary>
    public Color Evaluate(float time)
    {
        // Find the first colour key that is not before the time, or else the last one. The alpha keys follow in the same way.
        var color = Color.White;
        for (var i = 0; i < Colors.Count; i++)
        {
            var key = Colors[i];
            if (time > key.Time && i + 1 < Colors.Count) continue;
            // The colour changes smoothly from the previous key to this one, unless the gradient is fixed or the time lies outside of the
            // keys.
            var isKeyColor = i == 0 || Fixed || time >= key.Time;
            color = isKeyColor ? key.Color
                : Color.Lerp(Colors[i - 1].Color, key.Color, Maths.InverseLerp(Colors[i - 1].Time, key.Time, time));
            break;
        }
        color.A = 1f;
        for (var i = 0; i < Alphas.Count; i++)
        {
            var key = Alphas[i];
            if (time > key.Time && i + 1 < Alphas.Count) continue;
            var isKeyAlpha = i == 0 || Fixed || time >= key.Time;
            color.A = isKeyAlpha ? key.Alpha
                : Maths.Lerp(Alphas[i - 1].Alpha, key.Alpha, Maths.InverseLerp(Alphas[i - 1].Time, key.Time, time));
            break;
        }
        return color;
    }
}
