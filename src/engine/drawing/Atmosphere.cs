namespace Trelm.Engine;

/// <summary>
/// Sets the ambient light and the fog of <see cref="Lighting"/> when the component is enabled, so that each scene can have its own.
/// Disabling the component switches the fog off.
/// </summary>
public sealed class Atmosphere : Component
{
    /// <summary>Ambient light on surfaces that face up, sideways and down.</summary>
    public Color AmbientSky = Lighting.AmbientSky, AmbientEquator = Lighting.AmbientEquator, AmbientGround = Lighting.AmbientGround;
    public FogMode Fog;
    public Color FogColor = Color.Grey;

    /// <summary>Density of exponential fog.</summary>
    public float FogDensity = 0.01f;

    /// <summary>Distances from the camera at which linear fog begins, and at which it hides everything.</summary>
    public float FogStart, FogEnd = 300f;

    /// <summary>Copies all values to <see cref="Lighting"/>, so that they apply to everything that is drawn.</summary>
    protected internal override void OnEnabled()
    {
        Lighting.AmbientSky = AmbientSky;
        Lighting.AmbientEquator = AmbientEquator;
        Lighting.AmbientGround = AmbientGround;
        Lighting.Fog = Fog;
        Lighting.FogColor = FogColor;
        Lighting.FogDensity = FogDensity;
        Lighting.FogStart = FogStart;
        Lighting.FogEnd = FogEnd;
    }

    protected internal override void OnDisabled() => Lighting.Fog = FogMode.Off;
}
