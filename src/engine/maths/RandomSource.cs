namespace Trelm.Engine;

/// <summary>The random numbers of the whole program. Seed them to make a run repeatable.</summary>
public static class RandomSource
{
    static Random random = new();

    public static void Seed(int seed) => random = new(seed);

    /// <summary>A random number from 0 up to, but not including, 1.</summary>
    public static float Value => random.NextSingle();

    /// <summary>Returns a random number between min and max.</summary>
    public static float Range(float min, float max) => min + (max - min) * random.NextSingle();

    /// <summary>Returns a random whole number from min up to, but not including, max. An empty range gives min.</summary>
    public static int Range(int min, int max) => max <= min ? min : random.Next(min, max);

    /// <summary>Returns a random point inside a circle with the radius 1.</summary>
    public static Vector2 InUnitCircle()
    {
        var angle = Range(0f, MathF.Tau);
        // The square root distributes the points evenly over the area.
        return new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * MathF.Sqrt(Value);
    }

    /// <summary>Returns a random point on the surface of a sphere with the radius 1.</summary>
    public static Vector3 OnUnitSphere()
    {
        // On a sphere, all slices of the same thickness have the same area. So an even distribution of z is even on the whole surface.
        var z = Range(-1f, 1f);
        var angle = Range(0f, MathF.Tau);
        var radius = MathF.Sqrt(1f - z * z);
        return new(radius * MathF.Cos(angle), radius * MathF.Sin(angle), z);
    }
}
