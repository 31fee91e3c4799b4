namespace Trelm.Engine;

/// <summary>Which scales make particles larger.</summary>
public enum ParticleScaling
{
    /// <summary>Those of the object and of all above it.</summary>
    Hierarchy,
    /// <summary>That of the object alone.</summary>
    Local,
}
