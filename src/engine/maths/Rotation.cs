namespace Trelm.Engine;

/// <summary>Rotations in the engine's left-handed space: Euler angles turn about z first, then x, then y.</summary>
public static class Rotation
{
    public static Quaternion Euler(Vector3 degrees) => Euler(degrees.X, degrees.Y, degrees.Z);

    public static Quaternion Euler(float x, float y, float z) =>
        AngleAxis(y, Vector3.UnitY) * AngleAxis(x, Vector3.UnitX) * AngleAxis(z, Vector3.UnitZ);

    /// <summary>The Euler angles of a rotation, each in [0, 360).</summary>
    public static Vector3 ToEuler(Quaternion q)
    {
        var forward = Vector3.Transform(Vector3.UnitZ, q);
        var sinX = Math.Clamp(-forward.Y, -1f, 1f);
        float x, y, z;
        if (MathF.Abs(sinX) > 0.999999f)
        {
            // When looking straight up or down, yaw and roll turn about the same axis. Give the whole turn to yaw.
            var right = Vector3.Transform(Vector3.UnitX, q);
            x = sinX > 0 ? 90f : -90f;
            y = MathF.Atan2(-right.Z, right.X) * Maths.RadToDeg;
            z = 0f;
        }
        else
        {
            x = MathF.Asin(sinX) * Maths.RadToDeg;
            y = MathF.Atan2(forward.X, forward.Z) * Maths.RadToDeg;
            z = MathF.Atan2(Vector3.Transform(Vector3.UnitX, q).Y, Vector3.Transform(Vector3.UnitY, q).Y) * Maths.RadToDeg;
        }
        return new(FullTurn(x), FullTurn(y), FullTurn(z));
    }

    public static Quaternion AngleAxis(float degrees, Vector3 axis) =>
        Quaternion.CreateFromAxisAngle(axis.Normalised(), degrees * Maths.DegToRad);

    /// <summary>
    /// The rotation that looks along <paramref name="forward"/> with its top towards <paramref name="up"/>, or no rotation when forward has
    /// no length.
    /// </summary>
    public static Quaternion Look(Vector3 forward, Vector3 up)
    {
        var z = forward.Normalised();
        if (z == Vector3.Zero) return Quaternion.Identity;
        var x = Vector3.Cross(up, z).Normalised();
        if (x == Vector3.Zero) return FromTo(Vector3.UnitZ, z);
        return FromAxes(x, Vector3.Cross(z, x), z);
    }

    public static Quaternion Look(Vector3 forward) => Look(forward, Vector3.UnitY);

    /// <summary>The shortest rotation that turns one direction into another.</summary>
    public static Quaternion FromTo(Vector3 from, Vector3 to)
    {
        from = from.Normalised();
        to = to.Normalised();
        var dot = Vector3.Dot(from, to);
        if (dot < -0.999999f)
        {
            // Opposite directions have no shortest rotation between them, so turn about any axis that is perpendicular to both.
            var axis = Vector3.Cross(Vector3.UnitX, from).Normalised();
            if (axis == Vector3.Zero) axis = Vector3.UnitY;
            return Quaternion.CreateFromAxisAngle(axis, MathF.PI);
        }
        return Quaternion.Normalize(new Quaternion(Vector3.Cross(from, to), 1f + dot));
    }

    /// <summary>The rotation whose three local axes are the given unit vectors.</summary>
    public static Quaternion FromAxes(Vector3 x, Vector3 y, Vector3 z) =>
        Quaternion.Normalize(Quaternion.CreateFromRotationMatrix(new Matrix4x4(
            x.X, x.Y, x.Z, 0f, y.X, y.Y, y.Z, 0f, z.X, z.Y, z.Z, 0f, 0f, 0f, 0f, 1f)));

    public static Vector3 Forward(this Quaternion q) => Vector3.Transform(Vector3.UnitZ, q);
    public static Vector3 Up(this Quaternion q) => Vector3.Transform(Vector3.UnitY, q);
    public static Vector3 Right(this Quaternion q) => Vector3.Transform(Vector3.UnitX, q);

    /// <summary>The angle between two rotations, in degrees.</summary>
    public static float Angle(Quaternion from, Quaternion to)
    {
        var cosineOfHalf = MathF.Min(1f, MathF.Abs(Quaternion.Dot(from, to)));
        return 2f * MathF.Acos(cosineOfHalf) * Maths.RadToDeg;
    }

    /// <summary>Turns a rotation towards another one, by a limited number of degrees.</summary>
    public static Quaternion Towards(Quaternion from, Quaternion to, float maxDegrees)
    {
        var angle = Angle(from, to);
        return angle <= maxDegrees ? to : Slerp(from, to, maxDegrees / angle);
    }

    public static Quaternion Slerp(Quaternion from, Quaternion to, float factor) =>
        Quaternion.Slerp(from, to, Maths.Clamp01(factor));

    /// <summary>A linear blend along the shorter way, normalised to a valid rotation.</summary>
    public static Quaternion Lerp(Quaternion from, Quaternion to, float factor) =>
        Quaternion.Lerp(from, to, Maths.Clamp01(factor));

    static float FullTurn(float degrees)
    {
        var turned = degrees < 0f ? degrees + 360f : degrees;
        return turned >= 360f ? 0f : turned;
    }
}
