using System.Text;
using Trelm.Foundation;

namespace Trelm.Tools;

/// <summary>
/// A tool to tune the light and the effects of a kind of weather. It shows the weather at the hour that is chosen in
/// <see cref="DayNightConfig"/>, and saves it as a row for the designers' weather table.
/// </summary>
public sealed class WeatherConfig : Component
{
    /// <summary>The names of the columns in the designers' weather table.</summary>
    const string Head = "id,name,dir_intensity,dir_color,env_sky_color,env_equator_color,env_ground_color,"
        + "is_fog_on,fog_color,fog_density,effect_id,"
        + "dir_time,dir_value,dir_intan,dir_outtan,dir_prewrap,dir_postwrap,"
        + "env_time,env_value,env_intan,env_outtan,env_prewrap,env_postwrap";

    /// <summary>
    /// Distance in world units from the camera to the effects, along the camera's line of sight. It is negative, which means behind the
    /// camera: the camera looks down at an angle, so rain has to start behind it to fall into view.
    /// </summary>
    const float yPos = -10f;

    /// <summary>Despite its name, the distance along x between two neighbouring copies of the weather effect.</summary>
    const float heightThreshold = 30f;

    /// <summary>Despite its name, the distance along z between two neighbouring copies of the weather effect.</summary>
    const float weightThreshold = 20f;

    /// <summary>Moves the effects so that they cover the view of the slanted camera.</summary>
    static readonly Vector3 effectOffset = new(-26f, 0f, 6f);

    ParticleGrid? grid;

    /// <summary>True if the weather has to be started in the next frame in which it is shown.</summary>
    bool updateOnce = true;

    /// <summary>True while the weather is shown.</summary>
    bool isTrigger;

    /// <summary>Seconds since the curves started.</summary>
    float time;

    /// <summary>When true, the weather's own light is shown, and the hour of the day is ignored.</summary>
    public bool tuneWeather;

    public DirectionalLighting directionalLight = new();
    public EnvironmentLighting envLight = new();
    public Fog fog = new();
    public GameObject? particle;

    /// <summary>When true, the curves change the brightness of the light over time.</summary>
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

    /// <summary>The fog of the weather. The settings are saved, but the tool does not show them.</summary>
    public sealed class Fog
    {
        public bool isOn;
        public Color color;
        public FogMode mode;
        public float density;
    }

    /// <summary>Starts or stops showing the weather. Stopping hides the effects, while the light stays as it is.</summary>
    public void IsClickOn(bool isOn) => isTrigger = isOn;

    /// <summary>
    /// Saves the weather as a CSV file for the designers' table. The file contains the names of the columns, an empty line, and a row with
    /// the weather. The designers fill in the id, which is empty here.
    /// </summary>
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
        text.AppendLine(Head);
        text.AppendLine();
        const string Id = "";
        text.AppendJoin(',',
            Id, weatherName,
            Number(directionalLight.intensity), Channels(directionalLight.color),
            Channels(envLight.skyColor), Channels(envLight.equatorColor), Channels(envLight.groundColor),
            Flag(fog.isOn), Channels(fog.color), Number(fog.density),
            particle != null ? particleName : "",
            // This cell tells whether curves follow. It has no column name in Head. The empty text only adds a comma behind the cell.
            Flag(triggerCurve), "");
        if (triggerCurve) text.AppendJoin(',', [.. Cells(directionalLightCurve), .. Cells(environmentlLightCurve)]);
        ProjectFolder.Save($"Assets/Trelm/Test/LightConfig/{weatherName}.csv", text.ToString());

        static string Number(float value) => DayNightConfig.Number(value);
        static string Channels(Color color) => $"{Number(color.R)};{Number(color.G)};{Number(color.B)}";
        static string Flag(bool isOn) => isOn ? "true" : "false";
        static string[] Cells(Curve curve) =>
        [
            List(curve, static key => key.Time), List(curve, static key => key.Value),
            List(curve, static key => key.InTangent), List(curve, static key => key.OutTangent),
            $"{(int)curve.PreWrap}", $"{(int)curve.PostWrap}",
        ];
        static string List(Curve curve, Func<CurveKey, float> getValue) =>
            string.Concat(Enumerable.Range(0, curve.Count).Select(i => Number(getValue(curve[i])) + ";"));
    }

    /// <summary>Stores the light and the fog colour of the scene as those at noon.</summary>
    protected override void OnStarted()
    {
        Capture();
        // Store the fog colour only here, at the start. Later the scene has the fog colour of the chosen hour, and using that as the colour
        // at noon would darken the fog twice.
        LightInfo.Instance.fogColor = Lighting.FogColor;
    }

    /// <summary>Shows the weather while <see cref="IsClickOn"/> has switched it on.</summary>
    protected override void OnFrame()
    {
        if (!isTrigger)
        {
            // The weather is off. When it is switched on again, the effects are created anew, and the curves start from their beginning.
            grid?.SetActive(false);
            if (triggerCurve) time = 0f;
            updateOnce = true;
            return;
        }
        if (updateOnce) Begin();
        // The weather is shown either with its own light (tuneWeather) or with the light at the chosen hour. The curves can change both.
        if (tuneWeather) ShowOwnLight();
        grid?.Update(Center);
        var sunFactor = triggerCurve ? directionalLightCurve.Evaluate(time) : 1f;
        var ambientFactor = triggerCurve ? environmentlLightCurve.Evaluate(time) : 1f;
        if (!tuneWeather) ShowLightAtHour(sunFactor, ambientFactor);
        else if (triggerCurve)
        {
            // Apply the curves to the weather's own light, which was set above.
            if (directionalLight.light.IsAlive()) directionalLight.light.Intensity = directionalLight.intensity * sunFactor;
            SetAmbient(envLight.skyColor, envLight.equatorColor, envLight.groundColor, ambientFactor);
        }
        if (triggerCurve) time += Clock.Delta;
    }

    protected override void OnDestroyed() => grid?.Destroy();

    /// <summary>The centre of the weather effects.</summary>
    static Vector3 Center => ParticleGrid.Center(yPos) + effectOffset;

    /// <summary>Starts to show the weather and creates its effects.</summary>
    void Begin()
    {
        updateOnce = false;
        if (!tuneWeather)
        {
            // Store the weather's own light as the light at noon. From this, DayNightConfig computes the light of the chosen hour.
            ShowOwnLight();
            Capture();
        }
        grid?.Destroy();
        // The two thresholds are the distances between neighbouring copies of the effect.
        grid = particle != null ? new(particle, Center, stepX: heightThreshold, stepZ: weightThreshold) : null;
    }

    /// <summary>Stores the current light of the scene as the light at noon.</summary>
    void Capture()
    {
        if (directionalLight.light.IsAlive()) LightInfo.Instance.Capture(directionalLight.light);
    }

    /// <summary>Sets the light as it is configured for this weather.</summary>
    void ShowOwnLight()
    {
        if (directionalLight.light.IsAlive())
        {
            directionalLight.light.Color = directionalLight.color;
            directionalLight.light.Intensity = directionalLight.intensity;
        }
        SetAmbient(envLight.skyColor, envLight.equatorColor, envLight.groundColor, factor: 1f);
    }

    /// <summary>Sets the light of this weather as <see cref="DayNightConfig"/> has computed it for the chosen hour.</summary>
    /// <param name="sunFactor">Current value of the sunlight's curve, or 1 without curves.</param>
    /// <param name="ambientFactor">Current value of the ambient light's curve, or 1 without curves.</param>
    void ShowLightAtHour(float sunFactor, float ambientFactor)
    {
        var info = LightInfo.Instance;
        if (directionalLight.light.IsAlive())
        {
            // The factor applies to the colour and to the intensity, so a factor of 0.5 leaves a quarter of the light.
            directionalLight.light.Color = info.dirColorTime * sunFactor;
            directionalLight.light.Intensity = info.dirIntensityTime * sunFactor;
        }
        SetAmbient(info.envSkyColorTime, info.envEquatorColorTime, info.envGroundColorTime, ambientFactor);
    }

    static void SetAmbient(Color sky, Color equator, Color ground, float factor)
    {
        Lighting.AmbientSky = sky * factor;
        Lighting.AmbientEquator = equator * factor;
        Lighting.AmbientGround = ground * factor;
    }
}
