using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>Runs the main loop of the game until it is quit or its window is closed. The window may also be an off-screen one.</summary>
public static class GameHost
{
    /// <summary>
    /// Longest time in seconds that a frame may add to the game time. When a frame takes longer, the game slows down instead of jumping
    /// ahead.
    /// </summary>
    const double LongestFrame = 1.0 / 3.0;

    /// <summary>Seconds between two checks of whether a paused game can continue.</summary>
    const double PausedFrame = 0.1;

    /// <summary>
    /// Number of bytes that must have been allocated since the last collection before <see cref="Rest"/> collects garbage.
    /// </summary>
    const long FewestBytesToCollect = 4 << 20;

    /// <summary>Shortest wait in seconds that <see cref="Rest"/> uses to collect garbage.</summary>
    const double ShortestWaitToCollect = 0.01;

    /// <summary>Total number of bytes that had been allocated when <see cref="Rest"/> last collected garbage.</summary>
    static long allocatedAtCollection;

    /// <summary>
    /// Runs frames at the rate of <see cref="App.TargetFrameRate"/> until the game ends. The loop waits between frames by itself, because
    /// not every display limits the frame rate. Without the focus, the game pauses, unless <see cref="App.RunInBackground"/> is set.
    /// </summary>
    public static void Run(Window window)
    {
        PosixSignal[] quitSignals = [PosixSignal.SIGINT, PosixSignal.SIGTERM, PosixSignal.SIGHUP];
        var registrations = Array.ConvertAll(quitSignals, static signal => PosixSignalRegistration.Create(signal, QuitOnSignal));
        var isFocused = window.HasFocus;
        var isPaused = false;
        var lastFrameTime = Now;
        var nextFrameTime = lastFrameTime;
        while (!App.QuitRequested && !window.CloseRequested)
        {
            var now = Now;
            if (isPaused) window.PumpEvents();
            else Frame(window, Math.Min(now - lastFrameTime, LongestFrame));
            lastFrameTime = now;

            if (isFocused != window.HasFocus)
            {
                isFocused = window.HasFocus;
                CallAll(component => component.OnAppFocus(isFocused));
            }
            var shouldPause = !isFocused && !App.RunInBackground;
            if (isPaused != shouldPause)
            {
                isPaused = shouldPause;
                CallAll(component => component.OnAppPause(isPaused));
            }

            // After a frame that took too long, start the next one at once, but do not try to make up for the lost frames.
            nextFrameTime = Math.Max(Now, nextFrameTime + FrameDuration(isPaused));
            Rest(nextFrameTime - Now);
        }
        CallAll(static component => component.OnAppQuit());
        foreach (var registration in registrations) registration.Dispose();
    }

    /// <summary>Runs one frame: reads the events, updates the game and shows the picture.</summary>
    public static void Frame(Window window, double seconds)
    {
        window.PumpEvents();
        GameLoop.Step((float)seconds);
        if (!window.IsHidden) window.Present();
    }

    /// <summary>
    /// Waits until the next frame is due. If the wait is long enough, it is used to collect garbage while there is still little of it.
    /// Otherwise the garbage collector would later interrupt a frame, and for a longer time.
    /// </summary>
    public static void Rest(double seconds)
    {
        var end = Now + seconds;
        var hasTimeToCollect = seconds >= ShortestWaitToCollect;
        if (hasTimeToCollect && GC.GetTotalAllocatedBytes() - allocatedAtCollection >= FewestBytesToCollect)
        {
            GC.Collect(generation: 0);
            allocatedAtCollection = GC.GetTotalAllocatedBytes();
        }
        Thread.Sleep(TimeSpan.FromSeconds(Math.Max(0.0, end - Now)));
    }

    /// <summary>
    /// Quits the game in the normal way after Ctrl-C, logging off or shutting down. A second signal ends the process at once.
    /// </summary>
    static void QuitOnSignal(PosixSignalContext context)
    {
        // Cancel keeps the signal from ending the process.
        context.Cancel = !App.QuitRequested;
        App.Quit();
    }

    /// <summary>Returns the seconds from the start of one frame to the start of the next, or 0 for as many frames as possible.</summary>
    static double FrameDuration(bool isPaused)
    {
        if (isPaused) return PausedFrame;
        return App.TargetFrameRate > 0 ? 1.0 / App.TargetFrameRate : 0.0;
    }

    /// <summary>Time in seconds for measuring durations. Its start is arbitrary.</summary>
    static double Now => Stopwatch.GetTimestamp() / (double)Stopwatch.Frequency;

    /// <summary>Calls all live components. An exception in one of them does not affect the others.</summary>
    static void CallAll(Action<Component> callback)
    {
        foreach (var component in Scenes.FindAll<Component>())
        {
            if (!component.IsLive) continue;
            try { callback(component); }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }
}
