namespace Trelm.Engine;

/// <summary>Light and fog of the whole scene: one sun, three ambient colours, one fog.</summary>
public static class Lighting
{
    /// <summary>The way the light shines.</summary>
    public static Vector3 SunDirection { get; set; } = new Vector3(0.4f, -1f, 0.3f).Normalised();
    public static Color SunColor { get; set; } = Color.White;
    public static float SunIntensity { get; set; } = 0.7f;

    public static Color AmbientSky { get; set; } = new(0.45f, 0.48f, 0.55f);
    public static Color AmbientEquator { get; set; } = new(0.36f, 0.36f, 0.36f);
    public static Color AmbientGround { get; set; } = new(0.25f, 0.23f, 0.2f);

    public static FogMode Fog { get; set; }
    public static Color FogColor { get; set; } = Color.Grey;
    public static float FogDensity { get; set; } = 0.01f;
    public static float FogStart { get; set; }
    public static float FogEnd { get; set; } = 300f;
}
