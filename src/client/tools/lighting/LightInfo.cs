namespace Trelm.Tools;

/// <summary>
/// The light that <see cref="WeatherConfig"/> and <see cref="DayNightConfig"/> share: the scene's light as it is at noon, and the light
/// computed from it for the chosen hour (the fields ending in "Time").
/// </summary>
public sealed class LightInfo
{
    static LightInfo? instance;

    public Color dirColor, envSkyColor, envEquatorColor, envGroundColor, fogColor;
    public Color dirColorTime, envSkyColorTime, envEquatorColorTime, envGroundColorTime, fogColorTime;
    public float dirIntensity, dirIntensityTime;

    static LightInfo() => App.RunEnded += static () => instance = null;

    public static LightInfo Instance => instance ??= new();

    /// <summary>Stores the current colours and brightness of the scene's light as those at noon. The fog colour is not stored.</summary>
    public void Capture(Light light)
    {
        dirColor = light.Color;
        dirIntensity = light.Intensity;
        envSkyColor = Lighting.AmbientSky;
        envEquatorColor = Lighting.AmbientEquator;
        envGroundColor = Lighting.AmbientGround;
    }
}
