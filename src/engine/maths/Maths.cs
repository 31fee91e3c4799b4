namespace Trelm.Engine;

/// <summary>Functions for numbers and vectors that .NET lacks. All angles are in degrees.</summary>
public static class Maths
{
    public const float DegToRad = 0.017453292f;
    public const float RadToDeg = 57.29578f;

    /// <summary>Vectors up to this length count as having no direction.</summary>
    const float NoLength = 0.00001f;

    /// <summary>Limits a value to the range 0 to 1. NaN, as from dividing zero by zero, becomes 0.</summary>
    public static float Clamp01(float value) => value > 0f ? value < 1f ? value : 1f : 0f;

    public static float Lerp(float from, float to, float factor) => from + (to - from) * Clamp01(factor);
    public static Vector2 Lerp(Vector2 from, Vector2 to, float factor) => from + (to - from) * Clamp01(factor);
    public static Vector3 Lerp(Vector3 from, Vector3 to, float factor) => from + (to - from) * Clamp01(factor);
    public static Vector4 Lerp(Vector4 from, Vector4 to, float factor) => from + (to - from) * Clamp01(factor);

    public static float LerpUnclamped(float from, float to, float factor) => from + (to - from) * factor;
    public static Vector3 LerpUnclamped(Vector3 from, Vector3 to, float factor) => from + (to - from) * factor;

    public static float InverseLerp(float from, float to, float value) =>
        from == to ? 0f : Clamp01((value - from) / (to - from));

    /// <summary>Wraps a value into the range from 0 to the length.</summary>
    public static float Repeat(float value, float length) =>
        Math.Clamp(value - MathF.Floor(value / length) * length, 0f, length);

    /// <summary>The vector with a length of 1, or zero when it is too short to have a direction.</summary>
    public static Vector2 Normalised(this Vector2 vector)
    {
        var length = vector.Length();
        return length > NoLength ? vector / length : Vector2.Zero;
    }

    /// <inheritdoc cref="Normalised(Vector2)"/>
    public static Vector3 Normalised(this Vector3 vector)
    {
        var length = vector.Length();
        return length > NoLength ? vector / length : Vector3.Zero;
    }

    /// <summary>The angle between two directions, from 0 to 180 degrees. It is 0 when one of them has no length.</summary>
    public static float Angle(Vector3 from, Vector3 to)
    {
        var scale = MathF.Sqrt(from.LengthSquared() * to.LengthSquared());
        return scale < 1e-15f ? 0f : MathF.Acos(Math.Clamp(Vector3.Dot(from, to) / scale, -1f, 1f)) * RadToDeg;
    }

    /// <summary>Drops the height of a world position, which leaves its position on the ground.</summary>
    public static Vector2 XZ(this Vector3 point) => new(point.X, point.Z);
}
