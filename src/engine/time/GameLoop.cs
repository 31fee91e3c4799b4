using System.Diagnostics;

namespace Trelm.Engine;

/// <summary>Runs one frame after another; each part of the engine hangs its work into a phase.</summary>
public static class GameLoop
{
    /// <summary>A long hitch is not made up for by a burst of fixed steps.</summary>
    const float MostFixedTime = 0.2f;

    static readonly List<Action>[] work = [.. Enum.GetValues<FramePhase>().Select(_ => new List<Action>())];
    static readonly TimeSpan[] spent = new TimeSpan[work.Length];
    static float fixedTime;

    static GameLoop()
    {
        Add(FramePhase.Posted, MainThread.Drain);
        Add(FramePhase.Completions, AsyncOperation.RunCompletions);
        App.RunEnded += static () => fixedTime = 0f;
    }

    public static void Add(FramePhase phase, Action step) => work[(int)phase].Add(step);
    public static void Remove(FramePhase phase, Action step) => work[(int)phase].Remove(step);

    /// <summary>The real time that has gone into a phase since the start: who wants to know what frames cost looks twice.</summary>
    public static TimeSpan SpentIn(FramePhase phase) => spent[(int)phase];

    /// <summary>One whole frame that lasted this many seconds.</summary>
    public static void Step(float seconds = 1f / 30f)
    {
        MainThread.Claim();
        // still between the frames, by the clock of the last one
        Run(FramePhase.Posted);
        Run(FramePhase.Completions);
        Clock.Advance(seconds);
        for (var phase = FramePhase.Input; phase < FramePhase.FixedStep; phase++) Run(phase);
        fixedTime = MathF.Min(fixedTime + Clock.Delta, MostFixedTime);
        for (; fixedTime >= Clock.FixedStep; fixedTime -= Clock.FixedStep) Run(FramePhase.FixedStep);
        for (var phase = FramePhase.Routines; phase <= FramePhase.SceneChange; phase++) Run(phase);
    }

    static void Run(FramePhase phase)
    {
        var start = Stopwatch.GetTimestamp();
        var steps = work[(int)phase];
        for (var i = 0; i < steps.Count; i++)
        {
            try { steps[i](); }
            catch (Exception exception) { Log.Exception(exception); }
        }
        spent[(int)phase] += Stopwatch.GetElapsedTime(start);
    }
}
