using Trelm.Foundation;

namespace Trelm.Tools;

/// <summary>Shows the frame rate in the corner of the screen, as an average over <see cref="updateInterval"/> seconds.</summary>
public sealed class FPSDisplayScript : DebugGui
{
    public float updateInterval = 0.5f;

    /// <summary>Sum of the frame rates of all frames since the text was last updated.</summary>
    float accum;

    /// <summary>Seconds until the text is updated.</summary>
    float timeleft;

    /// <summary>Number of frames since the text was last updated.</summary>
    int frames;
    string fpsText = "";

    public FPSDisplayScript() => fontSize = 30;

    protected override void OnStarted() => timeleft = updateInterval;

    /// <summary>Counts the frames, and updates the text when the interval is over.</summary>
    protected override void OnFrame()
    {
        // While the game is paused no time passes between frames, so there is no frame rate to compute.
        if (Clock.Delta == 0f) return;
        timeleft -= Clock.Delta;
        // Clock.Delta is scaled with the speed of the game, so multiply by this scale to get the frame rate in real time.
        accum += Clock.Scale / Clock.Delta;
        frames++;
        if (timeleft > 0f) return;
        fpsText = $"{accum / frames:F2} FPS";
        accum = 0f;
        frames = 0;
        timeleft = updateInterval;
    }

    protected override void Draw()
    {
        Gui.ContentColor = Color.Red;
        Gui.Label(new(0f, 0f, fontSize * 8f, fontSize * 1.3f), fpsText);
    }
}
