using Trelm.Foundation;

namespace Trelm.Tools;

/// <summary>The frame rate in the corner of the screen, as a mean over half a second.</summary>
public sealed class FPSDisplayScript : DebugGui
{
    public float updateInterval = 0.5f;

    float accum, timeleft;
    int frames;
    string fpsText = "";

    public FPSDisplayScript() => fontSize = 30;

    protected override void OnStarted() => timeleft = updateInterval;

    protected override void OnFrame()
    {
        // a pause has frames, but no time
        if (Clock.Delta == 0f) return;
        timeleft -= Clock.Delta;
        accum += Clock.Scale / Clock.Delta;
        frames++;
        if (timeleft > 0f) return;
        fpsText = $"{accum / frames:F2} FPS";
        (accum, frames, timeleft) = (0f, 0, updateInterval);
    }

    protected override void Draw()
    {
        Gui.ContentColor = Color.Red;
        Gui.Label(new(0f, 0f, fontSize * 8f, fontSize * 1.3f), fpsText);
    }
}
