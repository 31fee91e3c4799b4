namespace Trelm.Battle;

/// <summary>Lets the particles of a larger object fall faster.</summary>
public sealed class ParticleScaleParam : Component
{
    public float gravityModifier;

    protected override void OnStarted()
    {
        if (Get<ParticleSystem>() is not { } particles) return;
        var scale = particles.Scaling == ParticleScaling.Hierarchy ? Transform.WorldScale : Transform.LocalScale;
        particles.GravityMultiplier = gravityModifier * scale.X;
    }
}
