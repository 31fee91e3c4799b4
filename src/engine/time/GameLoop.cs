using System.Diagnostics;

namespace Trelm.Engine;

/// <summary>Runs the frames of the game. Each part of the engine adds its work to a phase of the frame.</summary>
public static class GameLoop
{
    /// <summary>
    /// The most game time in seconds for which fixed steps are run in one frame. After a long pause, the rest is left out.
    /// </summary>
    const float MostFixedTime = 0.2f;

    /// <summary>What runs in each phase.</summary>
    static readonly List<Action>[] stepsByPhase = [.. Enum.GetValues<FramePhase>().Select(_ => new List<Action>())];
    static readonly TimeSpan[] timeSpent = new TimeSpan[stepsByPhase.Length];

    /// <summary>Game time in seconds for which no fixed step has run yet.</summary>
    static float pendingFixedTime;

    static GameLoop()
    {
        Add(FramePhase.Posted, MainThread.Drain);
        Add(FramePhase.Completions, AsyncOperation.RunCompletions);
        App.RunEnded += static () => pendingFixedTime = 0f;
    }

    public static void Add(FramePhase phase, Action step) => stepsByPhase[(int)phase].Add(step);
    public static void Remove(FramePhase phase, Action step) => stepsByPhase[(int)phase].Remove(step);

    /// <summary>
    /// Returns the real time spent in a phase since the start. Compare two calls to know the cost of the frames between them.
    /// </summary>
    public static TimeSpan SpentIn(FramePhase phase) => timeSpent[(int)phase];

    /// <summary>Runs one frame. The clock advances by the given number of seconds.</summary>
    public static void Step(float seconds = 1f / 30f)
    {
        MainThread.Claim();
        // These two phases run between the frames, so they still see the clock of the last frame.
        Run(FramePhase.Posted);
        Run(FramePhase.Completions);
        Clock.Advance(seconds);
        for (var phase = FramePhase.Input; phase < FramePhase.FixedStep; phase++) Run(phase);
        pendingFixedTime = MathF.Min(pendingFixedTime + Clock.Delta, MostFixedTime);
        for (; pendingFixedTime >= Clock.FixedStep; pendingFixedTime -= Clock.FixedStep) Run(FramePhase.FixedStep);
        for (var phase = FramePhase.Routines; phase <= FramePhase.SceneChange; phase++) Run(phase);
    }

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
