using Trelm.UI;

namespace Trelm.Tools;

/// <summary>
/// A tool that shows how the light of a scene changes from a first light ("begin") to a second one ("end"), as it does when the weather
/// changes. A slider selects how far the light has changed. Do not use this tool in the same scene as a <see cref="WeatherConfig"/>,
/// because both set the light in every frame.
/// </summary>
public sealed class LightConfig : Component
{
    /// <summary>
    /// Colours of the ambient light from sky, equator and ground before the weather changes. <see cref="environmentlLightCurve"/> is a
    /// factor for them.
    /// </summary>
    readonly Color[] envLightIntensity = new Color[3];

    ParticleGrid? grid;
    ValueSlider? slider;

    /// <summary>Brightness of the sun before the weather changes. <see cref="directionalLightCurve"/> is a factor for it.</summary>
    float dirLightIntensity;

    /// <summary>Seconds since the curves started.</summary>
    float time;

    /// <summary>True while this component shows the change of the weather. Otherwise it does not touch the light.</summary>
    bool isTrigger;

    /// <summary>True while the slider moves by itself, again and again from its beginning to its end.</summary>
    bool isAutoSlider;

    /// <summary>True if the weather effects have to be created in the next frame.</summary>
    bool updateOnce;

    public DirectionalLighting directionalLight = new();
    public EnvironmentLighting envLight = new();
    public Fog fog = new();
    public GameObject? particle;

    /// <summary>
    /// When true, the curves set the brightness over time instead of the slider. Their value 1 stands for the brightness before the weather
    /// changes.
    /// </summary>
    public bool triggerCurve;

    public Curve directionalLightCurve = new(), environmentlLightCurve = new();

    /// <summary>Speed of the automatic change. At 0.5, half of the change happens in one second.</summary>
    public float changeRate = 0.5f;

    /// <summary>Distance from the camera to the weather effects, measured along the direction in which the camera looks.</summary>
    public float yPos = 10f;

    /// <summary>Despite its name, the distance along x between two neighbouring copies of the weather effect.</summary>
    public float heightThreshold = 20f;

    /// <summary>Despite its name, the distance along z between two neighbouring copies of the weather effect.</summary>
    public float weightThreshold = 20f;

    public sealed class DirectionalLighting
    {
        public Light? light;
        public Color colorBegin, colorEnd;
        public float intensityBegin, intensityEnd;
    }

    public sealed class EnvironmentLighting
    {
        public Color skyColorBegin, skyColorEnd;
        public Color equatorColorBegin, equatorColorEnd;
        public Color groundColorBegin, groundColorEnd;
    }

    public sealed class Fog
    {
        public bool isOn;
        public Color colorBegin, colorEnd;
        public FogMode mode;
        public float density;
    }

    /// <summary>Starts or stops showing the change of the weather. While it is stopped, this component does not touch the light.</summary>
    public void IsClickOn(bool isOn) => isTrigger = isOn;

    /// <summary>Switches the automatic movement of the <see cref="slider"/> on or off.</summary>
    public void AutoManualSlider(bool isOn) => isAutoSlider = isOn;

    /// <summary>Sets the fog for the current position of the <see cref="slider"/>, which selects how far the weather has changed.</summary>
    public void ChangeFog()
    {
        Lighting.Fog = fog.isOn ? fog.mode : FogMode.Off;
        if (!fog.isOn) return;
        Lighting.FogColor = Between(fog.colorBegin, fog.colorEnd);
        Lighting.FogDensity = fog.density;
    }

    /// <summary>
    /// Stores the light before the change of the weather, from the settings that end in "Begin". <see cref="FollowCurves"/> multiplies this
    /// light by the values of the curves.
    /// </summary>
    protected override void OnStarted()
    {
        dirLightIntensity = directionalLight.intensityBegin;
        envLightIntensity[0] = envLight.skyColorBegin;
        envLightIntensity[1] = envLight.equatorColorBegin;
        envLightIntensity[2] = envLight.groundColorBegin;
        slider = Object.GetBelow<ValueSlider>();
        // The weather effects do not exist yet. OnFrame() creates them in the first frame in which the weather is shown.
        updateOnce = true;
    }

    /// <summary>Shows the light and the effects of the changing weather while <see cref="isTrigger"/> is true.</summary>
    protected override void OnFrame()
    {
        if (!isTrigger)
        {
            // The weather is not shown. When it is shown again, its effects are created anew, and the curves start from their beginning.
            grid?.SetActive(false);
            if (triggerCurve) time = 0f;
            updateOnce = true;
            return;
        }
        if (updateOnce) Begin();
        // The slider tells how far the weather has changed, from 0 to 1. At the end, show the same change again from its beginning.
        if (isAutoSlider && slider.IsAlive()) slider.value = slider.value < 1f ? slider.value + changeRate * Clock.Delta : 0f;
        ShowLight();
        ChangeFog();
        grid?.Update(ParticleGrid.Center(yPos));
        if (triggerCurve) FollowCurves();
    }

    protected override void OnDestroyed() => grid?.Destroy();

    /// <summary>Creates the weather effects around the camera.</summary>
    void Begin()
    {
        updateOnce = false;
        grid?.Destroy();
        grid = particle != null ? new(particle, ParticleGrid.Center(yPos), stepX: heightThreshold, stepZ: weightThreshold) : null;
    }

    /// <summary>Sets the light for the current position of the slider.</summary>
    void ShowLight()
    {
        if (directionalLight.light.IsAlive())
        {
            var intensity = Maths.LerpUnclamped(directionalLight.intensityBegin, directionalLight.intensityEnd, Progress);
            directionalLight.light.Color = Between(directionalLight.colorBegin, directionalLight.colorEnd);
            directionalLight.light.Intensity = intensity;
        }
        Lighting.AmbientSky = Between(envLight.skyColorBegin, envLight.skyColorEnd);
        Lighting.AmbientEquator = Between(envLight.equatorColorBegin, envLight.equatorColorEnd);
        Lighting.AmbientGround = Between(envLight.groundColorBegin, envLight.groundColorEnd);
    }

    /// <summary>
    /// Sets the brightness of the sun and the ambient light from the curves, whose value 1 stands for the brightness before the weather
    /// changes.
    /// </summary>
    void FollowCurves()
    {
        if (directionalLight.light.IsAlive()) directionalLight.light.Intensity = dirLightIntensity * directionalLightCurve.Evaluate(time);
        var ambient = environmentlLightCurve.Evaluate(time);
        Lighting.AmbientSky = Scaled(envLightIntensity[0]);
        Lighting.AmbientEquator = Scaled(envLightIntensity[1]);
        Lighting.AmbientGround = Scaled(envLightIntensity[2]);
        time += Clock.Delta;

        Color Scaled(Color color) => (color * ambient) with { A = 1f };
    }

    /// <summary>How far the weather has changed: 0 shows the light before the change, and 1 the light after it.</summary>
    float Progress => slider.IsAlive() ? slider.value : 0f;

    /// <summary>Blends two colours according to the position of the slider. The result is always opaque.</summary>
    Color Between(Color begin, Color end) => Color.Lerp(begin, end, Progress) with { A = 1f };
}
