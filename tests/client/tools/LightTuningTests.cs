using Trelm.Tools;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests the tools with which designers tune the light over the day and in different kinds of weather.</summary>
public sealed class LightTuningTests : RunTest
{
    readonly Light sun = new GameObject("sun").Add<Light>();

    public LightTuningTests()
    {
        ProjectFolder.Path = Folder;
        Lighting.AmbientSky = new(0.2f, 0.4f, 0.8f);
        Lighting.AmbientEquator = new(0.4f, 0.4f, 0.2f);
        Lighting.AmbientGround = new(0.2f, 0.1f, 0.1f);
    }

    [Theory]
    [InlineData(0f, 0.2f, 0f, 0f)]
    [InlineData(5.5f, 0.4750f, 0.25f, 82.5f)]
    [InlineData(9f, 0.75f, 0.5f, 135f)]
    [InlineData(12f, 1f, 0.5f, 180f)]
    [InlineData(18.5f, 0.5666667f, 0.25f, 277.5f)]
    [InlineData(21f, 0.4f, 0f, 315f)]
    [InlineData(24f, 0.2f, 0f, 360f)]
    public void Light_shadow_and_direction_of_the_sun_depend_on_the_hour(float hour, float intensity, float shadow, float rotation)
    {
        sun.ShadowStrength = 0.5f;
        var day = AddDay();
        new GameObject("weather").Add<WeatherConfig>(weather => weather.directionalLight.light = sun);
        GameLoop.Step();
        LightInfo.Instance.envSkyColor = Color.Blue;
        day.SetTime(hour);
        Assert.Equal(intensity, LightInfo.Instance.dirIntensityTime, 1e-4f);
        Assert.Equal(shadow, sun.ShadowStrength, 1e-4f);
        Assert.Equal(rotation % 360f, sun.Transform.LocalEuler.Y, 0.01f);
        // The saturation of the sky would become higher than 1, which must not make a channel negative.
        Assert.InRange(LightInfo.Instance.envSkyColorTime.R, 0f, 2f);
        Assert.Empty(Errors);
        day.SetTime(24.1f);
        Assert.Contains("Time should be at the Range of [0, 24]", Assert.Single(Errors));
    }

    [Fact]
    public void Weather_is_shown_with_the_light_of_the_chosen_hour()
    {
        var day = AddDay();
        var slider = day.Object.Add<ValueSlider>();
        day.fog = new() { isOn = true, colorDawn = Color.White };
        var weather = new GameObject("weather").Add<WeatherConfig>(weather =>
        {
            weather.directionalLight = new() { light = sun, intensity = 2f };
            weather.particle = GameObject.Template("rain");
            weather.envLight.skyColor = new(0.8f, 0f, 0f);
            weather.envLight.groundColor = Color.Green;
        });
        GameLoop.Step();
        weather.IsClickOn(true);
        slider.value = 0.25f;
        for (var i = 0; i < 2; i++) GameLoop.Step();
        Assert.Equal((1f, Color.Red), (sun.Intensity, Lighting.AmbientSky));
        Assert.Equal((Color.Black, Color.White), (Lighting.AmbientGround, Lighting.FogColor));
        Assert.Equal(9, Drops.Count(static drop => drop.Object.ActiveSelf));

        weather.triggerCurve = true;
        weather.directionalLightCurve = Curve.Constant(0.5f);
        GameLoop.Step();
        Assert.Equal(0.5f, sun.Intensity);
        day.AutoSlider(true);
        GameLoop.Step(1.2f);
        Assert.Equal(0.5f, slider.value, 0.001f);

        // Show the weather's own light, and then stop, which hides the rain.
        weather.tuneWeather = true;
        weather.environmentlLightCurve = Curve.Constant(0.5f);
        GameLoop.Step();
        Assert.Equal((1f, 0.4f), (sun.Intensity, Lighting.AmbientSky.R));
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
        foreach (var from in (Vector3[])[new(1f, 1f, 0f), new(0f, 1f, 1f), new(-1f, 1f, 0f)])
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
        Assert.Equal((115 + 4 * 2, "return Table"), (lines.Length, lines[^1]));
        string[] intensities = ["    [\"scaleIntensity\"] = {", "        1,", "        0.6,", "        0.2,", "        0.5,", "    },"];
        Assert.Equal(intensities, lines[4..10]);
        using LuaState lua = new();
        lua.RunText(string.Join('\n', lines));
        Assert.Equal(360f, lua.RunText<float>("return Table.dirLightRotYValue[2]"));
        // The sky at noon is blue, with a saturation of 0.75 and a value of 0.8. At dusk it is pure red.
        const string skyAtDusk = """
            local t = Table
            return table.concat({ t.scaleEnvSkyColorH[2], t.scaleEnvSkyColorS[2], t.scaleEnvSkyColorV[2], t.scaleEnvGroundColorV[1] }, ' ')
            """;
        Assert.Equal("0 1.333333 1.25 1", lua.RunText<string>(skyAtDusk));
    }

    [Theory]
    [InlineData(false, ",Rain,0.5,1;0.5;0.3333333,1;0;0,0;1;0,0;0;1,true,0;0;0,0.01,,false,")]
    [InlineData(true, ",Rain,0.5,1;0.5;0.3333333,1;0;0,0;1;0,0;0;1,true,0;0;0,0.01,,true,0;2;,1;0.5;,0;0;,0;0;,8,2,,,,,8,8")]
    public void Weather_is_saved_as_a_row_of_the_designers_table(bool hasCurves, string line)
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
        var text = File.ReadAllText($"{Folder}/Assets/Trelm/Test/LightConfig/Rain.csv").Split(Environment.NewLine);
        Assert.Equal((3, 23, "", line), (text.Length, text[0].Split(',').Length, text[1], text[2]));
    }

    [Fact]
    public void Rain_follows_the_camera()
    {
        ParticleGrid grid = new(GameObject.Template("rain"), Vector3.Zero, 30f, 20f);
        grid.Update(new(-31f, 0f, 0f));
        Assert.Equal([-60f, -30f, 0f], Coordinates(static position => position.X));
        grid.Update(new(-31f, 0f, 100f));
        Assert.Equal([0f, 20f, 40f], Coordinates(static position => position.Z));
        grid.Update(new(1f, 0f, 0f));
        Assert.Equal([-30f, 0f, 30f], Coordinates(static position => position.X));
        grid.Destroy();
        GameLoop.Step();
        Assert.Empty(Drops);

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
        slider.value = 0.25f;
        light.IsClickOn(true);
        GameLoop.Step();
        Assert.Equal((1.5f, new Color(0.25f, 0.25f, 0.25f)), (sun.Intensity, sun.Color));
        Assert.Equal((FogMode.Linear, new Color(0.25f, 0f, 0f)), (Lighting.Fog, Lighting.FogColor));
        Assert.Equal((new Color(0f, 0f, 0.25f), 9), (Lighting.AmbientSky, Drops.Count(static drop => drop.Object.ActiveSelf)));
        light.triggerCurve = true;
        light.environmentlLightCurve = Curve.Constant(0.5f);
        light.fog.isOn = false;
        GameLoop.Step();
        Assert.Equal((0.5f, new Color(0.5f, 0.5f, 0.5f), FogMode.Off), (sun.Intensity, Lighting.AmbientGround, Lighting.Fog));
        light.AutoManualSlider(true);
        for (var i = 0; i < 4; i++) GameLoop.Step(0.5f);
        Assert.Equal(0f, slider.value);
    }

    /// <summary>Adds the tool that computes the light of an hour, with a different light for each time of the day.</summary>
    DayNightConfig AddDay() => new GameObject("day").Add<DayNightConfig>(day =>
    {
        day.directionalLight = new()
        {
            light = sun,
            colorDawn = Color.Red, colorDusk = Color.Yellow, colorNight = Color.Blue,
            intensityDawn = 0.5f, intensityDusk = 0.6f, intensityNight = 0.2f,
        };
        day.envLight.skyColorDawn = day.envLight.skyColorDusk = Color.Red;
        day.dirLightRotY = Curve.Straight((0f, 0f), (24f, 360f));
        day.shadowTime = new() { fadeInStart = 5f, fadeInEnd = 6f, fadeOutStart = 18f, fadeOutEnd = 19f };
    });
}
