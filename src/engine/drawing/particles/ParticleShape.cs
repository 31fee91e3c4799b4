namespace Trelm.Engine;

/// <summary>Where particles start and which way they go.</summary>
public enum ParticleShape
{
    /// <summary>Forward from one point.</summary>
    Point,
    /// <summary>Forward from a disc, spread by the angle.</summary>
    Cone,
    /// <summary>Outwards from a ball.</summary>
    Sphere,
    /// <summary>Forward from anywhere in a box.</summary>
    Box,
}
