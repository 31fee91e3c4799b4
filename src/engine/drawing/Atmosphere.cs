namespace Trelm.Engine;

/// <summary>Ambient light and fog of the scene that it stands in.</summary>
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
