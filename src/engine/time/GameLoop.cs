using System.Diagnostics;

namespace Trelm.Engine;

/// <summary>Runs the frames of the game. Each part of the engine adds its work to a phase of the frame.</summary>
public static class GameLoop
{
    /// <summary>
    /// The longest game time in seconds for which fixed steps run in one frame. When a frame takes longer, the remaining fixed steps are
    /// left out.
    /// </summary>
    const float MostFixedTime = 0.2f;

    /// <summary>The methods to call in each phase.</summary>
    static readonly List<Action>[] stepsByPhase = [.. Enum.GetValues<FramePhase>().Select(_ => new List<Action>())];

    /// <summary>The real time spent in each phase since the start.</summary>
    static readonly TimeSpan[] timeSpent = new TimeSpan[stepsByPhase.Length];

    /// <summary>Game time in seconds for which no fixed step has run yet.</summary>
    static float pendingFixedTime;

    static GameLoop()
    {
        Add(FramePhase.Posted, MainThread.Drain);
        Add(FramePhase.Completions, AsyncOperation.RunCompletions);
        App.RunEnded += static () => pendingFixedTime = 0f;
    }

    /// <summary>Calls a method in a phase of every frame, after those that were added to the phase before.</summary>
    public static void Add(FramePhase phase, Action step) => stepsByPhase[(int)phase].Add(step);
    public static void Remove(FramePhase phase, Action step) => stepsByPhase[(int)phase].Remove(step);

    /// <summary>
    /// Returns the real time spent in a phase since the start. Compare two calls to know the cost of the frames between them.
    /// </summary>
    public static TimeSpan GetTimeSpentIn(FramePhase phase) => timeSpent[(int)phase];

    /// <summary>Runs one frame. The clock advances by the given number of seconds.</summary>
    public static void Step(float seconds = 1f / 30f)
    {
        MainThread.Claim();
        // These two phases run between the frames, so they still see the clock of the last frame.
        Run(FramePhase.Posted);
        Run(FramePhase.Completions);
        Clock.Advance(seconds);
        for (var phase = FramePhase.Input; phase < FramePhase.FixedStep; phase++) Run(phase);

        // Run as many fixed steps as fit into the time of the frame. The rest of the time counts in the next frame.
        pendingFixedTime = MathF.Min(pendingFixedTime + Clock.Delta, MostFixedTime);
        for (; pendingFixedTime >= Clock.FixedStep; pendingFixedTime -= Clock.FixedStep) Run(FramePhase.FixedStep);
        for (var phase = FramePhase.Routines; phase <= FramePhase.SceneChange; phase++) Run(phase);
    }

    /// <summary>Calls the methods of a phase and measures their time. An exception in one of them does not affect the others.</summary>
    static void Run(FramePhase phase)
    {
        var start = Stopwatch.GetTimestamp();
        var steps = stepsByPhase[(int)phase];
        for (var i = 0; i < steps.Count; i++)
        {
            try { steps[i](); }
            catch (Exception exception) { Log.Exception(exception); }
        }
        timeSpent[(int)phase] += Stopwatch.GetElapsedTime(start);
    }
}
