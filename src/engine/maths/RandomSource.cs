namespace Trelm.Engine;

/// <summary>The engine-wide random numbers; seed them to repeat a run.</summary>
public static class RandomSource
{
    static Random random = new();

    public static void Seed(int seed) => random = new(seed);

    /// <summary>0 up to, but not including, 1.</summary>
    public static float Value => random.NextSingle();

    public static float Range(float min, float max) => min + (max - min) * random.NextSingle();

    /// <summary>The upper end is excluded; an empty range gives its lower end.</summary>
    public static int Range(int min, int max) => max <= min ? min : random.Next(min, max);

    public static Vector2 InUnitCircle()
    {
        var angle = Range(0f, MathF.Tau);
        return new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * MathF.Sqrt(Value);
    }

    public static Vector3 OnUnitSphere()
    {
        float z = Range(-1f, 1f), angle = Range(0f, MathF.Tau), radius = MathF.Sqrt(1f - z * z);
        return new(radius * MathF.Cos(angle), radius * MathF.Sin(angle), z);
    }
}
