namespace Trelm.Tools;

/// <summary>What the tuners of day and weather tell each other: the light of the scene, and what the chosen hour makes of it.</summary>
public sealed class LightInfo
{
    static LightInfo? instance;

    public Color dirColor, envSkyColor, envEquatorColor, envGroundColor, fogColor;
    public Color dirColorTime, envSkyColorTime, envEquatorColorTime, envGroundColorTime, fogColorTime;
    public float dirIntensity, dirIntensityTime;

    static LightInfo() => App.RunEnded += static () => instance = null;

    public static LightInfo Instance => instance ??= new();

    /// <summary>Takes over the light of the scene as it is now, without the fog.</summary>
    public void Capture(Light light)
    {
        (dirColor, dirIntensity) = (light.Color, light.Intensity);
        (envSkyColor, envEquatorColor, envGroundColor) = (Lighting.AmbientSky, Lighting.AmbientEquator, Lighting.AmbientGround);
    }
}
