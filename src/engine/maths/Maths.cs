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

    /// <summary>
    /// Returns a value between two others: the first one for the factor 0, the second one for 1. The factor is limited to this range.
    /// </summary>
    public static float Lerp(float from, float to, float factor) => from + (to - from) * Clamp01(factor);
    public static Vector2 Lerp(Vector2 from, Vector2 to, float factor) => from + (to - from) * Clamp01(factor);
    public static Vector3 Lerp(Vector3 from, Vector3 to, float factor) => from + (to - from) * Clamp01(factor);
    public static Vector4 Lerp(Vector4 from, Vector4 to, float factor) => from + (to - from) * Clamp01(factor);

    /// <summary>Like <see cref="Lerp(float, float, float)"/>, but a factor below 0 or above 1 leads beyond the two values.</summary>
    public static float LerpUnclamped(float from, float to, float factor) => from + (to - from) * factor;
    public static Vector3 LerpUnclamped(Vector3 from, Vector3 to, float factor) => from + (to - from) * factor;

    /// <summary>Returns where a value lies between two others: 0 at <paramref name="from"/>, 1 at <paramref name="to"/>.</summary>
    public static float InverseLerp(float from, float to, float value) =>
        from == to ? 0f : Clamp01((value - from) / (to - from));

    /// <summary>
    /// Returns the remainder of a division by the length, which is never negative. For example, -1 in a length of 10 becomes 9.
    /// </summary>
    public static float Repeat(float value, float length) =>
        Math.Clamp(value - MathF.Floor(value / length) * length, 0f, length);

    /// <summary>Returns the vector with a length of 1, or zero when it is too short to have a direction.</summary>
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

    /// <summary>Returns the angle between two directions, from 0 to 180 degrees. It is 0 when one of them has no length.</summary>
    public static float Angle(Vector3 from, Vector3 to)
    {
        var scale = MathF.Sqrt(from.LengthSquared() * to.LengthSquared());
        if (scale < 1e-15f) return 0f;
        var cosine = Math.Clamp(Vector3.Dot(from, to) / scale, -1f, 1f);
        return MathF.Acos(cosine) * RadToDeg;
    }

    /// <summary>Returns the position on the ground below a world position.</summary>
    public static Vector2 XZ(this Vector3 point) => new(point.X, point.Z);
}
