namespace Trelm.Engine;

/// <summary>One living particle, in the space of its system.</summary>
struct Particle
{
    public Vector3 Position, Velocity;
    public float Age, Lifetime, Size, Angle, Spin;
    public Color Color;
}
