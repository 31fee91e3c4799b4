namespace Trelm.Battle;

/// <summary>The way of a shell that leaves at an angle and comes down on its end point.</summary>
public readonly struct ShellPath
{
    readonly Vector3 start, velocity;
    readonly float gravity;

    /// <param name="angle">Degrees above the horizon.</param>
    /// <param name="gravity">Below 0.</param>
    public ShellPath(Vector3 start, Vector3 end, float angle, float gravity)
    {
        (this.start, this.gravity) = (start, gravity);
        var way = (end - start) with { Y = 0f };
        var (direction, distance) = (way.Normalised(), way.Length());
        var speed = BulletParabola.CalculateV(gravity, distance, end.Y - start.Y, angle);
        var (sin, cos) = MathF.SinCos(angle * Maths.DegToRad);
        velocity = direction * (speed * cos) + new Vector3(0f, speed * sin, 0f);
        Rotation = Engine.Rotation.Look(direction) * Engine.Rotation.AngleAxis(-angle, Vector3.UnitX);
        // what can't fly there is there at once
        Duration = speed > 0f && float.IsFinite(speed) ? distance / (speed * cos) : 0f;
    }

    /// <summary>Seconds.</summary>
    public float Duration { get; }

    /// <summary>How the shell is turned at its start.</summary>
    public Quaternion Rotation { get; }

    public Vector3 At(float time) => start + velocity * time + new Vector3(0f, gravity * time * time / 2f, 0f);
}
