namespace Trelm.Engine;

/// <summary>Ambient light and fog of the whole scene. The directional light is a separate component, <see cref="Light"/>.</summary>
public static class Lighting
{
    /// <summary>Direction of the sunlight in a scene that has no <see cref="Light"/>.</summary>
    internal static readonly Vector3 DefaultSunDirection = new Vector3(0.4f, -1f, 0.3f).Normalised();
    internal static readonly Color DefaultSunColor = new(0.7f, 0.7f, 0.7f);

    static Lighting()
    {
        Reset();
        App.RunEnded += Reset;
    }

    public static Color AmbientSky { get; set; }
    public static Color AmbientEquator { get; set; }
    public static Color AmbientGround { get; set; }

    public static FogMode Fog { get; set; }
    public static Color FogColor { get; set; }
    public static float FogDensity { get; set; }
    public static float FogStart { get; set; }
    public static float FogEnd { get; set; }

    static void Reset()
    {
        AmbientSky = new(0.45f, 0.48f, 0.55f);
        AmbientEquator = new(0.36f, 0.36f, 0.36f);
        AmbientGround = new(0.25f, 0.23f, 0.2f);
        Fog = FogMode.Off;
        FogColor = Color.Grey;
        FogDensity = 0.01f;
        FogStart = 0f;
        FogEnd = 300f;
    }
}
