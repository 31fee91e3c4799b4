namespace Trelm.Engine;

/// <summary>The sun of the scene: shines along its object's forward axis. The last one enabled counts.</summary>
public sealed class Light : Component
{
    static readonly List<Light> lit = [];

    public Color Color = Color.White;
    public float Intensity = 1f;

    /// <summary>How dark shadows are, for the shaders that draw them.</summary>
    public float ShadowStrength = 1f;

    /// <summary>The light that counts now.</summary>
    public static Light? Sun => lit.Count > 0 ? lit[^1] : null;

    protected internal override void OnEnabled() => lit.Add(this);
    protected internal override void OnDisabled() => lit.Remove(this);
}
