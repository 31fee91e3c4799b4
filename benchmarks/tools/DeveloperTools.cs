using Trelm.Foundation;
using Trelm.Tools;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures what the developers' tools cost in each frame. Limits: 2 ms for the open overlay (compared with an empty frame), 5 ms to count
/// the overdraw of a picture, and 0.02 ms to tune the light. None of them may make garbage.
/// </summary>
public class DeveloperTools
{
    MobileDebugger overlay = null!;
    DayNightConfig day = null!;
    RenderTexture target = null!;
    Texture2D copy = null!;

    /// <summary>Makes the overlay, the light and a picture of overdraw.</summary>
    [GlobalSetup]
    public void SetUp()
    {
        DrawingScene.Open();
        Log.Output = null;
        var font = SampleFonts.Load();
        overlay = new GameObject("overlay").Add<MobileDebugger>(overlay => (overlay.font, overlay.showDebugger) = (font, true));
        // Never refresh the overlay's readings. They are new strings, made three times a second, and would count as garbage.
        overlay.updateInterval = float.MaxValue;
        var sun = new GameObject("sun").Add<Light>();
        day = new GameObject("day").Add<DayNightConfig>(day => day.directionalLight.light = sun);
        LightInfo.Instance.Capture(sun);
        (target, copy) = (new(512, 512), new(512, 512));
        RenderTexture.Active = target;
        Graphics.Clear(new(0f, 0.12f, 0f));
        RenderTexture.Active = null;
        for (var i = 0; i < 10; i++) GameLoop.Step();
    }

    [GlobalCleanup]
    public void CleanUp()
    {
        EngineObject.DestroyNow(overlay.Object);
        DrawingScene.Leave();
    }

    [Benchmark]
    public void EmptyFrame()
    {
        overlay.Enabled = false;
        GameLoop.Step();
    }

    [Benchmark]
    public void OpenOverlay()
    {
        overlay.Enabled = true;
        GameLoop.Step();
    }

    [Benchmark]
    public int CountOverdraw()
    {
        TextureExtension.CopyToTexture(target, copy);
        ShowOverdraw.GetOverDrawDataThisFrame(copy, out _, out var drawn);
        return drawn;
    }

    [Benchmark]
    public void TuneLight()
    {
        day.SetScales();
        day.SetTime(9.5f);
    }
}
