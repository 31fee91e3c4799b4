namespace Trelm.Engine;

/// <summary>
/// The directional light of a scene, which shines along the forward axis of its object. When there are several, the last enabled one is
/// used.
/// </summary>
public sealed class Light : Component
{
    static readonly List<Light> enabledLights = [];

    public Color Color = Color.White;
    public float Intensity = 1f;

    /// <summary>How dark shadows are, for the shaders that draw them.</summary>
    public float ShadowStrength = 1f;

    /// <summary>The light in use, or null when no light is enabled.</summary>
    public static Light? Sun => enabledLights.Count > 0 ? enabledLights[^1] : null;

    protected internal override void OnEnabled() => enabledLights.Add(this);
    protected internal override void OnDisabled() => enabledLights.Remove(this);
}
