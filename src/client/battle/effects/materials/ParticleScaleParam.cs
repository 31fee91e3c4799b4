namespace Trelm.Battle;

/// <summary>Multiplies the gravity of a particle system by the scale of its object, so that larger effects also fall faster.</summary>
public sealed class ParticleScaleParam : Component
{
    /// <summary>Gravity of the particles at a scale of 1.</summary>
    public float gravityModifier;

    protected override void OnStarted()
    {
        if (Get<ParticleSystem>() is not { } particles) return;
        var scale = particles.Scaling == ParticleScaling.Hierarchy ? Transform.WorldScale : Transform.LocalScale;
        particles.GravityMultiplier = gravityModifier * scale.X;
    }
}
