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

    /// <summary>Ambient light on surfaces that face up.</summary>
    public static Color AmbientSky { get; set; }

    /// <summary>Ambient light on surfaces that face sideways.</summary>
    public static Color AmbientEquator { get; set; }

    /// <summary>Ambient light on surfaces that face down.</summary>
    public static Color AmbientGround { get; set; }

    public static FogMode Fog { get; set; }
    public static Color FogColor { get; set; }

    /// <summary>Density of exponential fog.</summary>
    public static float FogDensity { get; set; }

    /// <summary>Distance from the camera at which linear fog begins.</summary>
    public static float FogStart { get; set; }

    /// <summary>Distance from the camera at which linear fog hides everything.</summary>
    public static float FogEnd { get; set; }

    /// <summary>Sets the default values, with which each run of the game starts.</summary>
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
