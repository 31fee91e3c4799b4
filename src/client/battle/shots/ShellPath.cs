namespace Trelm.Battle;

/// <summary>The path of a shell that starts at a given angle and lands on a given point.</summary>
public readonly struct ShellPath
{
    readonly Vector3 start, velocity;
    readonly float gravity;

    /// <summary>Computes the path of a shell.</summary>
    /// <param name="angle">Angle of the start above the horizon, in degrees.</param>
    /// <param name="gravity">Vertical acceleration, as a negative number.</param>
    public ShellPath(Vector3 start, Vector3 end, float angle, float gravity)
    {
        this.start = start;
        this.gravity = gravity;
        var horizontalPath = (end - start) with { Y = 0f };
        var direction = horizontalPath.Normalised();
        var distance = horizontalPath.Length();
        var speed = BulletParabola.CalculateV(gravity, distance, end.Y - start.Y, angle);
        var (sin, cos) = MathF.SinCos(angle * Maths.DegToRad);
        velocity = direction * (speed * cos) + new Vector3(0f, speed * sin, 0f);
        // A negative angle around the x axis turns the shell upwards.
        Rotation = Engine.Rotation.Look(direction) * Engine.Rotation.AngleAxis(-angle, Vector3.UnitX);
        // A shell that cannot reach the end point arrives at once.
        var canReachEnd = speed > 0f && float.IsFinite(speed);
        Duration = canReachEnd ? distance / (speed * cos) : 0f;
    }

    /// <summary>Duration of the flight in seconds.</summary>
    public float Duration { get; }

    /// <summary>Rotation of the shell at its start.</summary>
    public Quaternion Rotation { get; }

    /// <summary>Returns the position of the shell.</summary>
    /// <param name="time">Seconds since the start.</param>
    public Vector3 At(float time) => start + velocity * time + new Vector3(0f, gravity * time * time / 2f, 0f);
}
