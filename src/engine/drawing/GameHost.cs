using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>Runs the game in a window, or off screen, until somebody ends it.</summary>
public static class GameHost
{
    /// <summary>After a hitch the game goes on from where it was instead of leaping ahead.</summary>
    const double LongestFrame = 1.0 / 3.0;

    /// <summary>How often a paused program looks whether it is needed again.</summary>
    const double PausedFrame = 0.1;

    /// <summary>After so many new bytes it pays to collect garbage, and as long as that may take, in seconds.</summary>
    const long WorthCollecting = 4 << 20;

    /// <inheritdoc cref="WorthCollecting"/>
    const double CollectingTime = 0.01;

    /// <summary>All bytes that there had been at the last collection between two frames.</summary>
    static long collectedAt;

    /// <summary>Frames at the wanted rate; the waiting is ours, since not every screen holds the program back.</summary>
    public static void Run(Window window)
    {
        // Ctrl-C, logging off, shutting down: the game ends as it always does; who asks twice has waited long enough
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

    /// <summary>One frame from the events to the shown picture.</summary>
    public static void Frame(Window window, double seconds)
    {
        window.PumpEvents();
        GameLoop.Step((float)seconds);
        if (!window.IsHidden) window.Present();
    }

    /// <summary>Waits for the next frame. Garbage is collected meanwhile, while there is little of it: left alone, the collector stops some frame later on for longer.</summary>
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
