using System.Text;
using Trelm.Foundation;

namespace Trelm.Tools;

/// <summary>Tunes a weather, shows it at the hour that <see cref="DayNightConfig"/> has set, and writes it as a line for the designers' table.</summary>
public sealed class WeatherConfig : Component
{
    const string Head = "id,name,dir_intensity,dir_color,env_sky_color,env_equator_color,env_ground_color,is_fog_on,fog_color,fog_density,effect_id,"
        + "dir_time,dir_value,dir_intan,dir_outtan,dir_prewrap,dir_postwrap,env_time,env_value,env_intan,env_outtan,env_prewrap,env_postwrap";

    /// <summary>The effects fall from behind the camera, which looks down at a slant.</summary>
    const float yPos = -10f, heightThreshold = 30f, weightThreshold = 20f;

    static readonly Vector3 shift = new(-26f, 0f, 6f);

    ParticleGrid? grid;
    bool updateOnce = true, isTrigger;
    float time;

    /// <summary>Shows the weather's own light, whatever the hour.</summary>
    public bool tuneWeather;

    public DirectionalLighting directionalLight = new();
    public EnvironmentLighting envLight = new();
    public Fog fog = new();
    public GameObject? particle;

    /// <summary>Lets the light change by the curves.</summary>
    public bool triggerCurve;

    public Curve directionalLightCurve = new(), environmentlLightCurve = new();
    public string weatherName = "", particleName = "";

    public sealed class DirectionalLighting
    {
        public Light? light;
        public Color color;
        public float intensity;
    }

    public sealed class EnvironmentLighting
    {
        public Color skyColor, equatorColor, groundColor;
    }

    /// <summary>Written, not shown.</summary>
    public sealed class Fog
    {
        public bool isOn;
        public Color color;
        public FogMode mode;
        public float density;
    }

    /// <summary>Shows the weather, or the scene as it was lit before.</summary>
    public void IsClickOn(bool isOn) => isTrigger = isOn;

    /// <summary>Writes the line for the weathers' table. Its number is left to the designers.</summary>
    public void SaveData()
    {
        if (weatherName.Length == 0)
        {
            DebugUtil.LogE("Weather Name is Null!");
            return;
        }
        if (particle != null && particleName.Length == 0)
        {
            DebugUtil.LogE("Particle Name is Null!");
            return;
        }
        StringBuilder text = new();
        text.AppendLine(Head).AppendLine();
        text.AppendJoin(',', "", weatherName, Number(directionalLight.intensity), Channels(directionalLight.color), Channels(envLight.skyColor), Channels(envLight.equatorColor),
            Channels(envLight.groundColor), Flag(fog.isOn), Channels(fog.color), Number(fog.density), particle != null ? particleName : "", Flag(triggerCurve), "");
        if (triggerCurve) text.AppendJoin(',', [.. Cells(directionalLightCurve), .. Cells(environmentlLightCurve)]);
        ProjectFolder.Save($"Assets/Trelm/Test/LightConfig/{weatherName}.csv", text.ToString());

        static string Number(float value) => DayNightConfig.Number(value);
        static string Channels(Color color) => $"{Number(color.R)};{Number(color.G)};{Number(color.B)}";
        static string Flag(bool isOn) => isOn ? "true" : "false";
        static string[] Cells(Curve curve) =>
        [
            List(curve, static key => key.Time), List(curve, static key => key.Value), List(curve, static key => key.InTangent), List(curve, static key => key.OutTangent),
            $"{(int)curve.PreWrap}", $"{(int)curve.PostWrap}",
        ];
        static string List(Curve curve, Func<CurveKey, float> part) => string.Concat(Enumerable.Range(0, curve.Count).Select(i => Number(part(curve[i])) + ";"));
    }

    protected override void OnStarted()
    {
        Capture();
        // once: later it is that of the chosen hour, which would be darkened again
        LightInfo.Instance.fogColor = Lighting.FogColor;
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
        if (tuneWeather) ShowOwn();
        grid?.Update(Center);
        var (sun, ambient) = triggerCurve ? (directionalLightCurve.Evaluate(time), environmentlLightCurve.Evaluate(time)) : (1f, 1f);
        if (!tuneWeather) ShowAtHour(sun, ambient);
        else if (triggerCurve)
        {
            if (directionalLight.light.IsAlive()) directionalLight.light.Intensity = directionalLight.intensity * sun;
            SetAmbient(envLight.skyColor, envLight.equatorColor, envLight.groundColor, ambient);
        }
        if (triggerCurve) time += Clock.Delta;
    }

    protected override void OnDestroyed() => grid?.Destroy();

    static Vector3 Center => ParticleGrid.Center(yPos) + shift;

    void Begin()
    {
        updateOnce = false;
        if (!tuneWeather)
        {
            // the tuner of the day goes on from this weather's light
            ShowOwn();
            Capture();
        }
        grid?.Destroy();
        grid = particle != null ? new(particle, Center, heightThreshold, weightThreshold) : null;
    }

    void Capture()
    {
        if (directionalLight.light.IsAlive()) LightInfo.Instance.Capture(directionalLight.light);
    }

    void ShowOwn()
    {
        if (directionalLight.light.IsAlive()) (directionalLight.light.Color, directionalLight.light.Intensity) = (directionalLight.color, directionalLight.intensity);
        SetAmbient(envLight.skyColor, envLight.equatorColor, envLight.groundColor, 1f);
    }

    void ShowAtHour(float sun, float ambient)
    {
        var info = LightInfo.Instance;
        if (directionalLight.light.IsAlive()) (directionalLight.light.Color, directionalLight.light.Intensity) = (info.dirColorTime * sun, info.dirIntensityTime * sun);
        SetAmbient(info.envSkyColorTime, info.envEquatorColorTime, info.envGroundColorTime, ambient);
    }

    static void SetAmbient(Color sky, Color equator, Color ground, float factor) =>
        (Lighting.AmbientSky, Lighting.AmbientEquator, Lighting.AmbientGround) = (sky * factor, equator * factor, ground * factor);
}
