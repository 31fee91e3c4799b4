namespace Trelm.Engine;

/// <summary>The random numbers of the whole program. Seed them to make a run repeatable.</summary>
public static class RandomSource
{
    static Random random = new();

    public static void Seed(int seed) => random = new(seed);

    /// <summary>A random number from 0 up to, but not including, 1.</summary>
    public static float Value => random.NextSingle();

    public static float Range(float min, float max) => min + (max - min) * random.NextSingle();

    /// <summary>A random whole number from min up to, but not including, max. An empty range gives min.</summary>
    public static int Range(int min, int max) => max <= min ? min : random.Next(min, max);

    public static Vector2 InUnitCircle()
    {
        var angle = Range(0f, MathF.Tau);
        return new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * MathF.Sqrt(Value);
    }

    public static Vector3 OnUnitSphere()
    {
        var z = Range(-1f, 1f);
        var angle = Range(0f, MathF.Tau);
        var radius = MathF.Sqrt(1f - z * z);
        return new(radius * MathF.Cos(angle), radius * MathF.Sin(angle), z);
    }
}
