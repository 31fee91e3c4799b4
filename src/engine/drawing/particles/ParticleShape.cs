namespace Trelm.Engine;

/// <summary>Where particles start and in which direction they move.</summary>
public enum ParticleShape
{
    /// <summary>Particles start at one point and move forward.</summary>
    Point,
    /// <summary>Particles start on a disc and move forward, spreading out like a cone.</summary>
    Cone,
    /// <summary>Particles start inside a sphere and move away from its centre.</summary>
    Sphere,
    /// <summary>Particles start inside a box and move forward.</summary>
    Box,
}
