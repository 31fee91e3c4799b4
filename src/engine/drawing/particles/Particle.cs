namespace Trelm.Engine;

/// <summary>
/// One particle, with times in seconds and angles in degrees. <see cref="ParticleSystem.Place"/> converts its position and velocity to
/// world space.
/// </summary>
struct Particle
{
    public Vector3 Position, Velocity;
    public float Age, Lifetime, Size, Angle, Spin;
    public Color Color;
}
