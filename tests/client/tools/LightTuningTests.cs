using Trelm.Tools;
using Trelm.UI;

namespace Trelm.Tests;

public sealed class LightTuningTests : RunTest
{
    readonly Light sun = new GameObject("sun").Add<Light>();

    public LightTuningTests()
    {
        ProjectFolder.Path = Folder;
        (Lighting.AmbientSky, Lighting.AmbientEquator, Lighting.AmbientGround) = (new(0.2f, 0.4f, 0.8f), new(0.4f, 0.4f, 0.2f), new(0.2f, 0.1f, 0.1f));
    }

    [Theory]
    [InlineData(0f, 0.2f, 0f, 0f)]
    [InlineData(5.5f, 0.4750f, 0.25f, 82.5f)]
    [InlineData(9f, 0.75f, 0.5f, 135f)]
    [InlineData(12f, 1f, 0.5f, 180f)]
    [InlineData(18.5f, 0.5666667f, 0.25f, 277.5f)]
    [InlineData(21f, 0.4f, 0f, 315f)]
    [InlineData(24f, 0.2f, 0f, 360f)]
    public void The_light_follows_the_hour(float hour, float intensity, float shadow, float heading)
    {
        sun.ShadowStrength = 0.5f;
        var day = Day();
        new GameObject("weather").Add<WeatherConfig>(weather => weather.directionalLight.light = sun);
        GameLoop.Step();
        LightInfo.Instance.envSkyColor = Color.Blue;
        day.SetTime(hour);
        Assert.Equal(intensity, LightInfo.Instance.dirIntensityTime, 1e-4f);
        Assert.Equal(shadow, sun.ShadowStrength, 1e-4f);
        Assert.Equal(heading % 360f, sun.Transform.LocalEuler.Y, 0.01f);
        // as pure as the reference would have to become
        Assert.InRange(LightInfo.Instance.envSkyColorTime.R, 0f, 2f);
        Assert.Empty(Errors);
        day.SetTime(24.1f);
        Assert.Contains("Time should be at the Range of [0, 24]", Assert.Single(Errors));
    }

    [Fact]
    public void A_weather_shows_as_the_hour_makes_it()
    {
        var day = Day();
        var slider = day.Object.Add<ValueSlider>();
        day.fog = new() { isOn = true, colorDawn = Color.White };
        var weather = new GameObject("weather").Add<WeatherConfig>(weather =>
        {
            (weather.directionalLight, weather.particle) = (new() { light = sun, intensity = 2f }, GameObject.Template("rain"));
            (weather.envLight.skyColor, weather.envLight.groundColor) = (new(0.8f, 0f, 0f), Color.Green);
        });
        GameLoop.Step();
        weather.IsClickOn(true);
        slider.value = 0.25f;
        for (var i = 0; i < 2; i++) GameLoop.Step();
        Assert.Equal((1f, Color.Red, Color.Black, Color.White), (sun.Intensity, Lighting.AmbientSky, Lighting.AmbientGround, Lighting.FogColor));
        Assert.Equal(9, Drops.Count(static drop => drop.Object.ActiveSelf));

        (weather.triggerCurve, weather.directionalLightCurve) = (true, Curve.Constant(0.5f));
        GameLoop.Step();
        Assert.Equal(0.5f, sun.Intensity);
        day.AutoSlider(true);
        GameLoop.Step(1.2f);
        Assert.Equal(0.5f, slider.value, 0.001f);

        // its own light, and the rain goes with it
        (weather.tuneWeather, weather.environmentlLightCurve) = (true, Curve.Constant(0.5f));
        GameLoop.Step();
        Assert.Equal((1f, 0.4f), (sun.Intensity, Lighting.AmbientSky.R));
        weather.IsClickOn(false);
        GameLoop.Step();
        Assert.DoesNotContain(Drops, static drop => drop.Object.ActiveSelf);
    }

    [Fact]
    public void The_sun_circles_around_the_middle()
    {
        new GameObject("sky").Add<EnvironmentController>(sky => (sky.m_sunLight, sky.m_circleTime) = (sun, 4f));
        foreach (var from in (Vector3[])[new(1f, 1f, 0f), new(0f, 1f, 1f), new(-1f, 1f, 0f)])
        {
            GameLoop.Step(1f);
            Assert.Equal(0f, Vector3.Distance(-Vector3.Normalize(from), sun.Transform.Forward), 0.001f);
        }
    }

    [Fact]
    public void A_tuned_day_is_written_for_the_scripts()
    {
        Directory.CreateDirectory($"{Folder}/Assets/Trelm/Scripts/Velmora/Lua/LuaTable");
        var day = Day();
        GameLoop.Step();
        day.SaveData();
        var lines = File.ReadAllLines($"{Folder}/Assets/Trelm/Scripts/Velmora/Lua/LuaTable/Daynight.lua");
        Assert.Equal((115 + 4 * 2, "return Table"), (lines.Length, lines[^1]));
        Assert.Equal(["    [\"scaleIntensity\"] = {", "        1,", "        0.6,", "        0.2,", "        0.5,", "    },"], lines[4..10]);
        using LuaState lua = new();
        lua.RunText(string.Join('\n', lines));
        Assert.Equal(360f, lua.RunText<float>("return Table.dirLightRotYValue[2]"));
        // a red dusk, after a sky of three quarters blue
        Assert.Equal("0 1.333333 1.25 1", lua.RunText<string>("local t = Table return table.concat({ t.scaleEnvSkyColorH[2], t.scaleEnvSkyColorS[2], t.scaleEnvSkyColorV[2], t.scaleEnvGroundColorV[1] }, ' ')"));
    }

    [Theory]
    [InlineData(false, ",Rain,0.5,1;0.5;0.3333333,1;0;0,0;1;0,0;0;1,true,0;0;0,0.01,,false,")]
    [InlineData(true, ",Rain,0.5,1;0.5;0.3333333,1;0;0,0;1;0,0;0;1,true,0;0;0,0.01,,true,0;2;,1;0.5;,0;0;,0;0;,8,2,,,,,8,8")]
    public void A_weather_becomes_a_line_of_a_table(bool hasCurves, string line)
    {
        Directory.CreateDirectory($"{Folder}/Assets/Trelm/Test/LightConfig");
        var weather = new GameObject("weather").Add<WeatherConfig>();
        weather.SaveData();
        Assert.Contains("Weather Name is Null!", Assert.Single(Errors));
        (weather.weatherName, weather.triggerCurve, weather.directionalLight.color, weather.directionalLight.intensity) = ("Rain", hasCurves, new(1f, 0.5f, 1f / 3f), 0.5f);
        weather.envLight = new() { skyColor = Color.Red, equatorColor = Color.Green, groundColor = Color.Blue };
        (weather.fog.isOn, weather.fog.density) = (true, 0.01f);
        weather.directionalLightCurve = new(new CurveKey(0f, 1f), new CurveKey(2f, 0.5f)) { PostWrap = WrapMode.Loop };
        weather.SaveData();
        var text = File.ReadAllText($"{Folder}/Assets/Trelm/Test/LightConfig/Rain.csv").Split(Environment.NewLine);
        Assert.Equal((3, 23, "", line), (text.Length, text[0].Split(',').Length, text[1], text[2]));
    }

    [Fact]
    public void Rain_goes_along_with_the_camera()
    {
        ParticleGrid grid = new(GameObject.Template("rain"), Vector3.Zero, 30f, 20f);
        grid.Update(new(-31f, 0f, 0f));
        Assert.Equal([-60f, -30f, 0f], Places(static place => place.X));
        grid.Update(new(-31f, 0f, 100f));
        Assert.Equal([0f, 20f, 40f], Places(static place => place.Z));
        grid.Update(new(1f, 0f, 0f));
        Assert.Equal([-30f, 0f, 30f], Places(static place => place.X));
        grid.Destroy();
        GameLoop.Step();
        Assert.Empty(Drops);

        float[] Places(Func<Vector3, float> part) => [.. Drops.Select(drop => part(drop.Position)).Distinct().Order()];
    }

    static IEnumerable<Transform> Drops => Scenes.FindAll<Transform>(true).Where(static each => each.Name == "rain(Clone)");

    [Fact]
    public void The_slider_leads_from_one_light_to_another_unless_a_curve_does()
    {
        var light = new GameObject("light").Add<LightConfig>();
        var slider = light.Object.Add<ValueSlider>();
        light.directionalLight = new() { light = sun, intensityBegin = 1f, intensityEnd = 3f, colorBegin = Color.Black, colorEnd = Color.White };
        light.fog = new() { isOn = true, mode = FogMode.Linear, colorEnd = Color.Red };
        (light.envLight.skyColorEnd, light.envLight.groundColorBegin) = (Color.Blue, Color.White);
        light.particle = GameObject.Template("rain");
        light.directionalLightCurve = Curve.Constant(0.5f);
        slider.value = 0.25f;
        light.IsClickOn(true);
        GameLoop.Step();
        Assert.Equal((1.5f, new Color(0.25f, 0.25f, 0.25f), FogMode.Linear, new Color(0.25f, 0f, 0f)), (sun.Intensity, sun.Color, Lighting.Fog, Lighting.FogColor));
        Assert.Equal((new Color(0f, 0f, 0.25f), 9), (Lighting.AmbientSky, Drops.Count(static drop => drop.Object.ActiveSelf)));
        (light.triggerCurve, light.environmentlLightCurve) = (true, Curve.Constant(0.5f));
        light.fog.isOn = false;
        GameLoop.Step();
        Assert.Equal((0.5f, new Color(0.5f, 0.5f, 0.5f), FogMode.Off), (sun.Intensity, Lighting.AmbientGround, Lighting.Fog));
        light.AutoManualSlider(true);
        for (var i = 0; i < 4; i++) GameLoop.Step(0.5f);
        Assert.Equal(0f, slider.value);
    }

    DayNightConfig Day() => new GameObject("day").Add<DayNightConfig>(day =>
    {
        day.directionalLight = new() { light = sun, colorDawn = Color.Red, colorDusk = Color.Yellow, colorNight = Color.Blue, intensityDawn = 0.5f, intensityDusk = 0.6f, intensityNight = 0.2f };
        day.envLight.skyColorDawn = day.envLight.skyColorDusk = Color.Red;
        day.dirLightRotY = Curve.Straight((0f, 0f), (24f, 360f));
        day.shadowTime = new() { fadeInStart = 5f, fadeInEnd = 6f, fadeOutStart = 18f, fadeOutEnd = 19f };
    });
}
