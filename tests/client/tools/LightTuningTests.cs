using Trelm.Tools;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests the tools with which designers tune the light over the day and in different kinds of weather.</summary>
public sealed class LightTuningTests : RunTest
{
    /// <summary>Brightness of the sun at four times of the day. That at noon is the default of each light.</summary>
    const float Night = 0.2f, Dawn = 0.5f, Noon = 1f, Dusk = 0.6f;

    /// <summary>Rain is a grid of three columns and three rows of the same effect.</summary>
    const int RainGridSize = 3 * 3;

    /// <summary>Strength of the shadows during the day.</summary>
    const float Shadow = 0.5f;

    readonly Light sun = new GameObject("sun").Add<Light>();

    public LightTuningTests()
    {
        ProjectFolder.Path = Folder;
        Lighting.AmbientSky = new(0.2f, 0.4f, 0.8f);
        Lighting.AmbientEquator = new(0.4f, 0.4f, 0.2f);
        Lighting.AmbientGround = new(0.2f, 0.1f, 0.1f);
    }

    [Theory]
    [InlineData(0f, Night, 0f)]
    [InlineData(5.5f, Night + (Dawn - Night) * 5.5f / 6f, Shadow / 2f)]
    [InlineData(9f, (Dawn + Noon) / 2f, Shadow)]
    [InlineData(12f, Noon, Shadow)]
    [InlineData(18.5f, Dusk + (Night - Dusk) * 0.5f / 6f, Shadow / 2f)]
    [InlineData(21f, (Dusk + Night) / 2f, 0f)]
    [InlineData(24f, Night, 0f)]
    public void Light_shadow_and_direction_of_the_sun_depend_on_the_hour(float hour, float intensity, float shadow)
    {
        sun.ShadowStrength = Shadow;
        var day = AddDay();
        // When it starts, this tool stores the light of the scene as that at noon.
        new GameObject("weather").Add<WeatherConfig>(weather => weather.directionalLight.light = sun);
        GameLoop.Step();
        // DayNightConfig raises the saturation of the sky at dawn and dusk. Pure blue already has the highest saturation, 1.
        LightInfo.Instance.envSkyColor = Color.Blue;

        // The brightness changes evenly between midnight, 6, 12 and 18 o'clock. Shadows fade in from 5 to 6 o'clock, and out from 18 to 19.
        day.SetTime(hour);
        Assert.Equal(intensity, LightInfo.Instance.dirIntensityTime, 1e-4f);
        Assert.Equal(shadow, sun.ShadowStrength, 1e-4f);
        // The sun turns evenly, once a day.
        var rotation = hour / 24f * 360f;
        Assert.Equal(rotation % 360f, sun.Transform.LocalEuler.Y, 0.01f);
        // The red channel must not be negative, which would happen if the saturation of this blue became higher than 1. The upper limit
        // does not matter, so it is higher than any red of this day.
        const float TooRed = 2f;
        Assert.InRange(LightInfo.Instance.envSkyColorTime.R, 0f, TooRed);
        Assert.Empty(Errors);

        // A day ends at 24 o'clock.
        day.SetTime(24.1f);
        Assert.Contains("Time should be at the Range of [0, 24]", Assert.Single(Errors));
    }

    [Fact]
    public void Weather_is_shown_with_the_light_of_the_chosen_hour()
    {
        const float intensity = 2f, sixOClock = 6f / 24f, noon = 12f / 24f;
        var day = AddDay();
        var slider = day.Object.Add<ValueSlider>();
        day.fog = new() { isOn = true, colorDawn = Color.White };
        var weather = new GameObject("weather").Add<WeatherConfig>(weather =>
        {
            weather.directionalLight = new() { light = sun, intensity = intensity };
            weather.particle = GameObject.Template("rain");
            weather.envLight.skyColor = new(0.8f, 0f, 0f);
            weather.envLight.groundColor = Color.Green;
        });
        GameLoop.Step();

        // Show the light at dawn, which takes two frames: WeatherConfig passes the light of the weather to DayNightConfig, and
        // DayNightConfig then computes the light at dawn.
        weather.IsClickOn(true);
        slider.value = sixOClock;
        for (var frame = 0; frame < 2; frame++) GameLoop.Step();
        // The sky at dawn is 1.25 times as bright as at noon, so its red channel grows from 0.8 to 1. The fog is white. No colour is set
        // for the ground at dawn, so the ground is black.
        Assert.Equal((intensity * Dawn, Color.Red), (sun.Intensity, Lighting.AmbientSky));
        Assert.Equal((Color.Black, Color.White), (Lighting.AmbientGround, Lighting.FogColor));
        Assert.Equal(RainGridSize, Drops.Count(static drop => drop.Object.ActiveSelf));

        // A curve halves the brightness.
        weather.triggerCurve = true;
        weather.directionalLightCurve = Curve.Constant(0.5f);
        GameLoop.Step();
        Assert.Equal(intensity * Dawn * 0.5f, sun.Intensity);

        // The automatic clock moves the slider on by six hours.
        day.AutoSlider(true);
        GameLoop.Step(6f / day.autoSliderRate);
        Assert.Equal(noon, slider.value, 0.001f);

        // Show the weather's own light instead of that at the chosen hour. The curves halve it.
        weather.tuneWeather = true;
        weather.environmentlLightCurve = Curve.Constant(0.5f);
        GameLoop.Step();
        Assert.Equal((intensity * 0.5f, 0.8f * 0.5f), (sun.Intensity, Lighting.AmbientSky.R));

        // Switching the tool off hides the rain.
        weather.IsClickOn(false);
        GameLoop.Step();
        Assert.DoesNotContain(Drops, static drop => drop.Object.ActiveSelf);
    }

    [Fact]
    public void Sun_shines_from_all_points_of_a_circle_one_after_the_other()
    {
        new GameObject("sky").Add<EnvironmentController>(sky =>
        {
            sky.m_sunLight = sun;
            sky.m_circleTime = 4f;
        });
        // The sun moves on a circle with a radius of 1, at a height of 1, and always shines towards the origin. The first frame shows the
        // sun at the start of the circle, where x is 1. A frame takes one of the circle's four seconds, so the sun then moves by a quarter.
        Vector3 start = new(1f, 1f, 0f), afterQuarter = new(0f, 1f, 1f), afterHalf = new(-1f, 1f, 0f);
        foreach (var from in (Vector3[])[start, afterQuarter, afterHalf])
        {
            GameLoop.Step(1f);
            Assert.Equal(0f, Vector3.Distance(-Vector3.Normalize(from), sun.Transform.Forward), 0.001f);
        }
    }

    [Fact]
    public void Light_of_a_day_is_saved_as_a_Lua_table()
    {
        Directory.CreateDirectory($"{Folder}/Assets/Trelm/Scripts/Velmora/Lua/LuaTable");
        var day = AddDay();
        GameLoop.Step();
        day.SaveData();
        var lines = File.ReadAllLines($"{Folder}/Assets/Trelm/Scripts/Velmora/Lua/LuaTable/Daynight.lua");
        // The file begins with three lines of comments and "Table = {".
        const int head = 3 + 1;
        // Each list has two lines for its brackets. There are 16 lists with values for four times of the day, and 4 lists with values for
        // the two points of the curve that turns the sun.
        const int lists = 16 * (2 + 4) + 4 * (2 + 2);
        // The four hours at which shadows begin and end to fade, and the strength of the shadows.
        const int singleValues = 4 + 1;
        // The file ends with "}" and "return Table".
        const int end = 2;
        Assert.Equal((head + lists + singleValues + end, "return Table"), (lines.Length, lines[^1]));
        // The brightness at noon, dusk, night and dawn, each as a multiple of that at noon, which is 1.
        string[] intensities = ["    [\"scaleIntensity\"] = {", "        1,", "        0.6,", "        0.2,", "        0.5,", "    },"];
        Assert.Equal(intensities, lines[head..(head + 6)]);

        using LuaState lua = new();
        lua.RunText(string.Join('\n', lines));
        // The sun turns from 0 degrees at the start of the day to 360 degrees at its end. These are the two values of its curve.
        Assert.Equal(360f, lua.RunText<float>("return Table.dirLightRotYValue[2]"));
        // The lists of colours have an entry for noon (index 1), dusk (index 2), night and dawn. A colour is saved as hue (H), saturation
        // (S) and value (V), each as a multiple of that at noon. So each multiple is 1 at noon itself. The sky at noon is blue, with a
        // saturation of 0.75 and a value of 0.8. At dusk it is pure red, with a hue of 0 and a saturation and a value of 1. So the
        // multiples are 0, 1 / 0.75 and 1 / 0.8.
        const string skyAtDusk = """
            local t = Table
            return table.concat({ t.scaleEnvSkyColorH[2], t.scaleEnvSkyColorS[2], t.scaleEnvSkyColorV[2], t.scaleEnvGroundColorV[1] }, ' ')
            """;
        Assert.Equal("0 1.333333 1.25 1", lua.RunText<string>(skyAtDusk));
    }

    [Theory]
    [InlineData(false, "false,")]       // After the comma, the columns of the curves would follow.
    [InlineData(true, "true,0;2;,1;0.5;,0;0;,0;0;,8,2,,,,,8,8")]
    public void Weather_is_saved_as_a_row_of_the_designers_table(bool hasCurves, string curveColumns)
    {
        Directory.CreateDirectory($"{Folder}/Assets/Trelm/Test/LightConfig");
        var weather = new GameObject("weather").Add<WeatherConfig>();
        weather.SaveData();
        Assert.Contains("Weather Name is Null!", Assert.Single(Errors));

        weather.weatherName = "Rain";
        weather.triggerCurve = hasCurves;
        weather.directionalLight.color = new(1f, 0.5f, 1f / 3f);
        weather.directionalLight.intensity = 0.5f;
        weather.envLight = new() { skyColor = Color.Red, equatorColor = Color.Green, groundColor = Color.Blue };
        weather.fog.isOn = true;
        weather.fog.density = 0.01f;
        weather.directionalLightCurve = new(new CurveKey(0f, 1f), new CurveKey(2f, 0.5f)) { PostWrap = WrapMode.Loop };
        weather.SaveData();
        string[] columns =
        [
            "",                             // The id, which the designers fill in.
            "Rain",
            "0.5", "1;0.5;0.3333333",       // Brightness and colour of the sun.
            "1;0;0", "0;1;0", "0;0;1",      // Colours of the sky, the equator and the ground.
            "true", "0;0;0", "0.01",        // The fog is on, black, and has this density.
            "",                             // The weather has no visual effect.
            // First a flag says whether there are curves. Then each of the two curves has six columns: the times and values of its points,
            // the slopes before and after them, and what the curve does before its first and after its last point (2 repeats the curve, and
            // 8 keeps the value). The second curve has no points, so its first four columns are empty.
            curveColumns,
        ];
        // The file contains the names of the columns, an empty line, and the row. The 11 columns before the flag have a name, and so have
        // the six columns of each curve. The flag has none, so the names of the curves begin one column too early.
        const int NameCount = 11 + 2 * 6;
        var lines = File.ReadAllText($"{Folder}/Assets/Trelm/Test/LightConfig/Rain.csv").Split(Environment.NewLine);
        Assert.Equal((3, NameCount, "", string.Join(',', columns)), (lines.Length, lines[0].Split(',').Length, lines[1], lines[2]));
    }

    [Fact]
    public void Rain_follows_the_camera_by_one_column_or_row_at_a_time()
    {
        // The grid has three columns and rows around its centre.
        ParticleGrid grid = new(GameObject.Template("rain"), center: Vector3.Zero, stepX: 30f, stepZ: 20f);

        // The grid changes only when the camera has moved farther than one step. Here the camera has moved 31 units to the left, and a step
        // is 30, so the right column moves to the left side.
        grid.Update(new(-31f, 0f, 0f));
        Assert.Equal([-60f, -30f, 0f], Coordinates(static position => position.X));

        // The camera jumps five steps forwards. Each update moves at most one row, so only the last row moves to the front.
        grid.Update(new(-31f, 0f, 100f));
        Assert.Equal([0f, 20f, 40f], Coordinates(static position => position.Z));

        // The camera returns to the right, and the left column moves back to the right side.
        grid.Update(new(1f, 0f, 0f));
        Assert.Equal([-30f, 0f, 30f], Coordinates(static position => position.X));

        grid.Destroy();
        GameLoop.Step();
        Assert.Empty(Drops);

        // Returns the different coordinates of the effects along one axis, in ascending order.
        float[] Coordinates(Func<Vector3, float> select) => [.. Drops.Select(drop => select(drop.Position)).Distinct().Order()];
    }

    /// <summary>All copies of the rain effect.</summary>
    static IEnumerable<Transform> Drops => Scenes.FindAll<Transform>(true).Where(static each => each.Name == "rain(Clone)");

    [Fact]
    public void Slider_blends_between_two_lights_and_a_curve_changes_their_brightness()
    {
        var light = new GameObject("light").Add<LightConfig>();
        var slider = light.Object.Add<ValueSlider>();
        light.directionalLight = new()
        {
            light = sun, intensityBegin = 1f, intensityEnd = 3f, colorBegin = Color.Black, colorEnd = Color.White,
        };
        light.fog = new() { isOn = true, mode = FogMode.Linear, colorEnd = Color.Red };
        light.envLight.skyColorEnd = Color.Blue;
        light.envLight.groundColorBegin = Color.White;
        light.particle = GameObject.Template("rain");
        light.directionalLightCurve = Curve.Constant(0.5f);

        // The slider selects a quarter of the way from the first light to the second one.
        slider.value = 0.25f;
        // In spite of its name, IsClickOn() is not a question: it switches the light on.
        light.IsClickOn(isOn: true);
        GameLoop.Step();
        Assert.Equal((1f + (3f - 1f) * 0.25f, new Color(0.25f, 0.25f, 0.25f)), (sun.Intensity, sun.Color));
        Assert.Equal((FogMode.Linear, new Color(0.25f, 0f, 0f)), (Lighting.Fog, Lighting.FogColor));
        Assert.Equal(new Color(0f, 0f, 0.25f), Lighting.AmbientSky);
        Assert.Equal(RainGridSize, Drops.Count(static drop => drop.Object.ActiveSelf));

        // While the curves are on, the slider has no effect on the brightness. The sun has the brightness intensityBegin, and the ground
        // the colour groundColorBegin, each multiplied by its curve. Both curves are 0.5 here.
        light.triggerCurve = true;
        light.environmentlLightCurve = Curve.Constant(0.5f);
        light.fog.isOn = false;
        GameLoop.Step();
        Assert.Equal((0.5f, new Color(0.5f, 0.5f, 0.5f), FogMode.Off), (sun.Intensity, Lighting.AmbientGround, Lighting.Fog));

        // The automatic slider moves by half of its range per second. From 0.25 it reaches 1 after three frames, and then starts over at 0.
        light.AutoManualSlider(true);
        for (var frame = 0; frame < 4; frame++) GameLoop.Step(0.5f);
        Assert.Equal(0f, slider.value);
    }

    /// <summary>Adds the tool that computes the light of an hour, with a different light for each time of the day.</summary>
    DayNightConfig AddDay() => new GameObject("day").Add<DayNightConfig>(day =>
    {
        day.directionalLight = new()
        {
            light = sun,
            colorDawn = Color.Red, colorDusk = Color.Yellow, colorNight = Color.Blue,
            intensityDawn = Dawn, intensityDusk = Dusk, intensityNight = Night,
        };
        day.envLight.skyColorDawn = day.envLight.skyColorDusk = Color.Red;
        day.dirLightRotY = Curve.Straight((0f, 0f), (24f, 360f));
        day.shadowTime = new() { fadeInStart = 5f, fadeInEnd = 6f, fadeOutStart = 18f, fadeOutEnd = 19f };
    });
}
