namespace Trelm.Engine;

/// <summary>Colours over 0..1, with alpha keyed on its own; shared by reference like a curve.</summary>
public sealed class Gradient
{
    public record struct ColorKey(Color Color, float Time);
    public record struct AlphaKey(float Alpha, float Time);

    public List<ColorKey> Colors = [];
    public List<AlphaKey> Alphas = [];

    /// <summary>Steps instead of blending: a key's colour holds from the key before it up to its own time.</summary>
    public bool Fixed;

    /// <summary>White where nothing is keyed.</summary>
    public Color Evaluate(float time)
    {
        var color = Color.White;
        for (var i = 0; i < Colors.Count; i++)
        {
            var key = Colors[i];
            if (time > key.Time && i + 1 < Colors.Count) continue;
            color = i == 0 || Fixed || time >= key.Time ? key.Color
                : Color.Lerp(Colors[i - 1].Color, key.Color, Maths.InverseLerp(Colors[i - 1].Time, key.Time, time));
            break;
        }
        color.A = 1f;
        for (var i = 0; i < Alphas.Count; i++)
        {
            var key = Alphas[i];
            if (time > key.Time && i + 1 < Alphas.Count) continue;
            color.A = i == 0 || Fixed || time >= key.Time ? key.Alpha
                : Maths.Lerp(Alphas[i - 1].Alpha, key.Alpha, Maths.InverseLerp(Alphas[i - 1].Time, key.Time, time));
            break;
        }
        return color;
    }
}
