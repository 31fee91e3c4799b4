namespace Trelm.Engine;

/// <summary>
/// Functions for rotations in the engine's left-handed space. All angles are in degrees. Euler angles rotate about z first, then x, then y.
/// </summary>
public static class Rotation
{
    public static Quaternion Euler(Vector3 degrees) => Euler(degrees.X, degrees.Y, degrees.Z);

    /// <summary>Returns the rotation with the given Euler angles in degrees. It rotates about z first, then x, then y.</summary>
    public static Quaternion Euler(float x, float y, float z) =>
        AngleAxis(y, Vector3.UnitY) * AngleAxis(x, Vector3.UnitX) * AngleAxis(z, Vector3.UnitZ);

    /// <summary>Returns the Euler angles of a rotation, each in [0, 360).</summary>
    public static Vector3 ToEuler(Quaternion q)
    {
        var forward = Vector3.Transform(Vector3.UnitZ, q);
        // A positive angle about x turns the view down, so the height of the direction changes its sign.
        var sinX = Math.Clamp(-forward.Y, -1f, 1f);
        float x, y, z;
        if (MathF.Abs(sinX) > 0.999999f)
        {
            // When looking straight up or down, the rotations about y and z have the same axis. Use only the one about y.
            var right = Vector3.Transform(Vector3.UnitX, q);
            x = sinX > 0 ? 90f : -90f;
            y = MathF.Atan2(-right.Z, right.X) * Maths.RadToDeg;
            z = 0f;
        }
        else
        {
            x = MathF.Asin(sinX) * Maths.RadToDeg;
            y = MathF.Atan2(forward.X, forward.Z) * Maths.RadToDeg;
            // The heights of the rotated x and y axes have the same proportion as the sine and cosine of the angle about z.
            z = MathF.Atan2(Vector3.Transform(Vector3.UnitX, q).Y, Vector3.Transform(Vector3.UnitY, q).Y) * Maths.RadToDeg;
        }
        return new(ToPositiveAngle(x), ToPositiveAngle(y), ToPositiveAngle(z));
    }

    /// <summary>Returns the rotation by an angle about an axis.</summary>
    public static Quaternion AngleAxis(float degrees, Vector3 axis) =>
        Quaternion.CreateFromAxisAngle(axis.Normalised(), degrees * Maths.DegToRad);

    /// <summary>
    /// Returns the rotation that looks along <paramref name="forward"/> with its top towards <paramref name="up"/>, or no rotation when
    /// forward has no length.
    /// </summary>
    public static Quaternion Look(Vector3 forward, Vector3 up)
    {
        var z = forward.Normalised();
        if (z == Vector3.Zero) return Quaternion.Identity;
        var x = Vector3.Cross(up, z).Normalised();
        // When looking along "up", the top can point in any direction.
        if (x == Vector3.Zero) return FromTo(Vector3.UnitZ, z);
        return FromAxes(x, Vector3.Cross(z, x), z);
    }

    public static Quaternion Look(Vector3 forward) => Look(forward, Vector3.UnitY);

    /// <summary>Returns the shortest rotation that turns one direction into another.</summary>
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
        // For an angle a, the quaternion is (axis * sin(a/2), cos(a/2)). The cross product is axis * sin(a), and 1 + dot is 1 + cos(a).
        // These have the same ratio, because sin(a) / (1 + cos(a)) = tan(a/2), so normalising them gives the quaternion.
        return Quaternion.Normalize(new Quaternion(Vector3.Cross(from, to), 1f + dot));
    }

    /// <summary>Returns the rotation whose three local axes are the given unit vectors.</summary>
    public static Quaternion FromAxes(Vector3 x, Vector3 y, Vector3 z) =>
        Quaternion.Normalize(Quaternion.CreateFromRotationMatrix(new Matrix4x4(
            x.X, x.Y, x.Z, 0f, y.X, y.Y, y.Z, 0f, z.X, z.Y, z.Z, 0f, 0f, 0f, 0f, 1f)));

    /// <summary>Returns the direction to which a rotation turns the z axis.</summary>
    public static Vector3 Forward(this Quaternion q) => Vector3.Transform(Vector3.UnitZ, q);

    /// <summary>Returns the direction to which a rotation turns the y axis.</summary>
    public static Vector3 Up(this Quaternion q) => Vector3.Transform(Vector3.UnitY, q);

    /// <summary>Returns the direction to which a rotation turns the x axis.</summary>
    public static Vector3 Right(this Quaternion q) => Vector3.Transform(Vector3.UnitX, q);

    /// <summary>Returns the angle between two rotations, in degrees.</summary>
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

    /// <summary>Returns a rotation between two others that turns evenly as the factor goes from 0 to 1.</summary>
    public static Quaternion Slerp(Quaternion from, Quaternion to, float factor) =>
        Quaternion.Slerp(from, to, Maths.Clamp01(factor));

    /// <summary>Like <see cref="Slerp"/>, but faster and not quite as even.</summary>
    public static Quaternion Lerp(Quaternion from, Quaternion to, float factor) =>
        Quaternion.Lerp(from, to, Maths.Clamp01(factor));

    /// <summary>Converts an angle from the range -180 to 180 to the range from 0 up to, but not including, 360.</summary>
    static float ToPositiveAngle(float degrees)
    {
        var turned = degrees < 0f ? degrees + 360f : degrees;
        // A tiny negative angle plus 360 is rounded to 360.
        return turned >= 360f ? 0f : turned;
    }
}
