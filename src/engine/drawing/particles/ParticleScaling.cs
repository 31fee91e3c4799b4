namespace Trelm.Engine;

/// <summary>Which scale applies to the size and movement of particles.</summary>
public enum ParticleScaling
{
    /// <summary>The scale of the object multiplied by those of all its parents.</summary>
    Hierarchy,
    /// <summary>The scale of the object alone.</summary>
    Local,
}
