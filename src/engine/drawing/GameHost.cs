using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>Runs the main loop of the game until it is quit or its window is closed. The window may also be an off-screen one.</summary>
public static class GameHost
{
    /// <summary>
    /// Longest time in seconds that a frame may add to the game time. After a hitch, the game continues where it was instead of jumping
    /// ahead.
    /// </summary>
    const double LongestFrame = 1.0 / 3.0;

    /// <summary>Seconds between two checks of whether a paused game has to continue.</summary>
    const double PausedFrame = 0.1;

    /// <summary>
    /// Number of bytes that must have been allocated since the last collection before <see cref="Rest"/> collects garbage.
    /// </summary>
    const long WorthCollecting = 4 << 20;

    /// <summary>Shortest wait in seconds that <see cref="Rest"/> uses to collect garbage.</summary>
    const double CollectingTime = 0.01;

    /// <summary>Total number of bytes that had been allocated when <see cref="Rest"/> last collected garbage.</summary>
    static long collectedAt;

    /// <summary>
    /// Runs frames at the rate of <see cref="App.TargetFrameRate"/>. The loop waits between frames by itself, because not every display
    /// limits the frame rate.
    /// </summary>
    public static void Run(Window window)
    {
        // Ctrl-C, logging off and shutting down quit the game in the normal way. A second signal ends the process at once.
        var signals = Array.ConvertAll((PosixSignal[])[PosixSignal.SIGINT, PosixSignal.SIGTERM, PosixSignal.SIGHUP], static signal =>
            PosixSignalRegistration.Create(signal, static context =>
            {
                context.Cancel = !App.QuitRequested;
                App.Quit();
            }));
        bool focused = window.HasFocus, paused = false;
        double last = Now, due = last;
        while (!App.QuitRequested && !window.CloseRequested)
        {
            var now = Now;
            if (paused) window.PumpEvents();
            else Frame(window, Math.Min(now - last, LongestFrame));
            last = now;
            if (focused != window.HasFocus)
            {
                focused = window.HasFocus;
                Tell(component => component.OnAppFocus(focused));
            }
            if (paused != (!focused && !App.RunInBackground))
            {
                paused = !paused;
                Tell(component => component.OnAppPause(paused));
            }
            due = Math.Max(Now, due + (paused ? PausedFrame : App.TargetFrameRate > 0 ? 1.0 / App.TargetFrameRate : 0.0));
            Rest(due - Now);
        }
        Tell(static component => component.OnAppQuit());
        foreach (var signal in signals) signal.Dispose();
    }

    /// <summary>Runs one frame: reads the events, updates the game and shows the picture.</summary>
    public static void Frame(Window window, double seconds)
    {
        window.PumpEvents();
        GameLoop.Step((float)seconds);
        if (!window.IsHidden) window.Present();
    }

    /// <summary>
    /// Waits until the next frame is due. A long enough wait is used to collect garbage while there is still little of it. Otherwise the
    /// collector would interrupt a later frame for longer.
    /// </summary>
    public static void Rest(double seconds)
    {
        var end = Now + seconds;
        if (seconds >= CollectingTime && GC.GetTotalAllocatedBytes() - collectedAt >= WorthCollecting)
        {
            GC.Collect(0);
            collectedAt = GC.GetTotalAllocatedBytes();
        }
        Thread.Sleep(TimeSpan.FromSeconds(Math.Max(0.0, end - Now)));
    }

    static double Now => Stopwatch.GetTimestamp() / (double)Stopwatch.Frequency;

    static void Tell(Action<Component> what)
    {
        foreach (var component in Scenes.FindAll<Component>())
        {
            if (!component.IsLive) continue;
            try { what(component); }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }
}
