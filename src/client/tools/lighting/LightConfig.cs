using Trelm.UI;

namespace Trelm.Tools;

/// <summary>Shows the way from one light of the scene to another, as a change of weather would bring it. Not in one scene with <see cref="WeatherConfig"/>: both set the light in every frame.</summary>
public sealed class LightConfig : Component
{
    readonly Color[] envLightIntensity = new Color[3];
    ParticleGrid? grid;
    ValueSlider? slider;
    float dirLightIntensity, time;
    bool isTrigger, isAutoSlider, updateOnce;

    public DirectionalLighting directionalLight = new();
    public EnvironmentLighting envLight = new();
    public Fog fog = new();
    public GameObject? particle;

    /// <summary>Lets the light change by the curves, from what it was at the beginning.</summary>
    public bool triggerCurve;

    public Curve directionalLightCurve = new(), environmentlLightCurve = new();

    /// <summary>Shares of the way in a second while it runs by itself.</summary>
    public float changeRate = 0.5f;

    /// <summary>How far from the camera the effects are, and how far apart.</summary>
    public float yPos = 10f, heightThreshold = 20f, weightThreshold = 20f;

    public sealed class DirectionalLighting
    {
        public Light? light;
        public Color colorBegin, colorEnd;
        public float intensityBegin, intensityEnd;
    }

    public sealed class EnvironmentLighting
    {
        public Color skyColorBegin, skyColorEnd, equatorColorBegin, equatorColorEnd, groundColorBegin, groundColorEnd;
    }

    public sealed class Fog
    {
        public bool isOn;
        public Color colorBegin, colorEnd;
        public FogMode mode;
        public float density;
    }

    /// <summary>Shows the change, or leaves the light alone.</summary>
    public void IsClickOn(bool isOn) => isTrigger = isOn;

    /// <summary>Lets the change run by itself, over and over.</summary>
    public void AutoManualSlider(bool isOn) => isAutoSlider = isOn;

    public void ChangeFog()
    {
        Lighting.Fog = fog.isOn ? fog.mode : FogMode.Off;
        if (fog.isOn) (Lighting.FogColor, Lighting.FogDensity) = (Between(fog.colorBegin, fog.colorEnd), fog.density);
    }

    protected override void OnStarted()
    {
        dirLightIntensity = directionalLight.intensityBegin;
        (envLightIntensity[0], envLightIntensity[1], envLightIntensity[2]) = (envLight.skyColorBegin, envLight.equatorColorBegin, envLight.groundColorBegin);
        slider = Object.GetBelow<ValueSlider>();
        updateOnce = true;
    }

    protected override void OnFrame()
    {
        if (!isTrigger)
        {
            grid?.SetActive(false);
            if (triggerCurve) time = 0f;
            updateOnce = true;
            return;
        }
        if (updateOnce) Begin();
        if (isAutoSlider && slider.IsAlive()) slider.value = slider.value < 1f ? slider.value + changeRate * Clock.Delta : 0f;
        ShowLight();
        ChangeFog();
        grid?.Update(ParticleGrid.Center(yPos));
        if (triggerCurve) FollowCurves();
    }

    protected override void OnDestroyed() => grid?.Destroy();

    void Begin()
    {
        updateOnce = false;
        grid?.Destroy();
        grid = particle != null ? new(particle, ParticleGrid.Center(yPos), heightThreshold, weightThreshold) : null;
    }

    void ShowLight()
    {
        if (directionalLight.light.IsAlive())
            (directionalLight.light.Color, directionalLight.light.Intensity) =
                (Between(directionalLight.colorBegin, directionalLight.colorEnd), Maths.LerpUnclamped(directionalLight.intensityBegin, directionalLight.intensityEnd, Share));
        Lighting.AmbientSky = Between(envLight.skyColorBegin, envLight.skyColorEnd);
        Lighting.AmbientEquator = Between(envLight.equatorColorBegin, envLight.equatorColorEnd);
        Lighting.AmbientGround = Between(envLight.groundColorBegin, envLight.groundColorEnd);
    }

    void FollowCurves()
    {
        if (directionalLight.light.IsAlive()) directionalLight.light.Intensity = dirLightIntensity * directionalLightCurve.Evaluate(time);
        var ambient = environmentlLightCurve.Evaluate(time);
        (Lighting.AmbientSky, Lighting.AmbientEquator, Lighting.AmbientGround) = (Scaled(envLightIntensity[0]), Scaled(envLightIntensity[1]), Scaled(envLightIntensity[2]));
        time += Clock.Delta;

        Color Scaled(Color color) => (color * ambient) with { A = 1f };
    }

    float Share => slider.IsAlive() ? slider.value : 0f;

    /// <summary>Opaque.</summary>
    Color Between(Color begin, Color end) => Color.Lerp(begin, end, Share) with { A = 1f };
}
