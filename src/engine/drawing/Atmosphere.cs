namespace Trelm.Engine;

/// <summary>
/// Sets the ambient light and the fog of <see cref="Lighting"/> when the component is enabled, so that each scene can have its own.
/// Disabling the component switches the fog off.
/// </summary>
public sealed class Atmosphere : Component
{
    public Color AmbientSky = Lighting.AmbientSky, AmbientEquator = Lighting.AmbientEquator, AmbientGround = Lighting.AmbientGround;
    public FogMode Fog;
    public Color FogColor = Color.Grey;
    public float FogDensity = 0.01f, FogStart, FogEnd = 300f;

    protected internal override void OnEnabled()
    {
        (Lighting.AmbientSky, Lighting.AmbientEquator, Lighting.AmbientGround) = (AmbientSky, AmbientEquator, AmbientGround);
        (Lighting.Fog, Lighting.FogColor, Lighting.FogDensity, Lighting.FogStart, Lighting.FogEnd) = (Fog, FogColor, FogDensity, FogStart, FogEnd);
    }

    protected internal override void OnDisabled() => Lighting.Fog = FogMode.Off;
}
