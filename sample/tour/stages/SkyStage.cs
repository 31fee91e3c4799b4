using Trelm.Scripts;

namespace Trelm.Sample.Tour;

/// <summary>
/// Lights the map as the game does: the game's scripts compute the light from the hour and the weather. The space bar advances the hour.
/// </summary>
sealed class SkyStage : Component
{
    /// <summary>Finds the function that computes the light.</summary>
    const string Script = "return require('Logic.Daylight').At";

    /// <summary>Returns the light for an hour and a weather, as a list of numbers.</summary>
    LuaFunction? getLight;

    public Light? sun;

    /// <summary>The hour of the day, from 0 to 24.</summary>
    public float hour = 12f;

    /// <summary>How many hours the space bar advances the time.</summary>
    public float step = 6f;

    /// <summary>Name of a row in the weather table.</summary>
    public string weather = "Fair";

    protected override void OnStarted() => getLight = LuaMgr.Running!.luaState!.RunText<LuaFunction>(Script);

    /// <summary>Gets the light for the current hour from the game's scripts, and applies it to the sun and to the surroundings.</summary>
    protected override void OnFrame()
    {
        if (Input.WasPressed(Key.Space)) hour = (hour + step) % 24f;
        // The numbers are the direction, intensity and shadow strength of the sun, and then four colours.
        var light = getLight!.Invoke<float, string, float[]>(hour, weather);
        sun!.Transform.LocalEuler = sun.Transform.LocalEuler with { Y = light[0] };
        sun.Intensity = light[1];
        sun.ShadowStrength = light[2];
        sun.Color = ColorFrom(3);
        Lighting.AmbientSky = ColorFrom(6);
        Lighting.AmbientEquator = ColorFrom(9);
        Lighting.AmbientGround = ColorFrom(12);

        Color ColorFrom(int first) => new(light[first], light[first + 1], light[first + 2]);
    }
}
