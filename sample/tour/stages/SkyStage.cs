using Trelm.Scripts;

namespace Trelm.Sample.Tour;

/// <summary>
/// Lights the map as the game does: the game's scripts compute the light from the hour and the weather. The space bar advances the hour.
/// </summary>
sealed class SkyStage : Component
{
    const string Script = "return require('Logic.Daylight').At";

    LuaFunction? at;

    public Light? sun;
    public float hour = 12f, step = 6f;

    /// <summary>Name of a row in the weather table.</summary>
    public string weather = "Fair";

    protected override void OnStarted() => at = LuaMgr.Running!.luaState!.RunText<LuaFunction>(Script);

    protected override void OnFrame()
    {
        if (Input.WasPressed(Key.Space)) hour = (hour + step) % 24f;
        var light = at!.Invoke<float, string, float[]>(hour, weather);
        sun!.Transform.LocalEuler = sun.Transform.LocalEuler with { Y = light[0] };
        (sun.Intensity, sun.ShadowStrength, sun.Color) = (light[1], light[2], Color(3));
        (Lighting.AmbientSky, Lighting.AmbientEquator, Lighting.AmbientGround) = (Color(6), Color(9), Color(12));

        Color Color(int first) => new(light[first], light[first + 1], light[first + 2]);
    }
}
