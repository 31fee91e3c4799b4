using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Trelm.Benchmarks;

/// <summary>
/// Runs the whole client: a returning player opens the map of the island, where armies meet. From then on no frame may take longer than 33
/// ms in programs that are compiled ahead of time. Run it with
/// `tools/ahead build/measured now benchmarks &amp;&amp; build/measured/programs/Trelm.Benchmarks map`.
/// </summary>
/// <remarks>
/// The measured time is the processor time of the game's thread, because other programs hardly change it. The work of a graphics card is
/// not included, see <see cref="IdleCard"/>.
/// </remarks>
sealed unsafe class MapOpening
{
    const double FrameTime = 1.0 / 30.0, Longest = 33.0;

    /// <summary>Seconds to watch the map. By then the armies have met and have suffered losses.</summary>
    const int War = 60;

    /// <summary>How many of the longest frames are printed.</summary>
    const int Told = 12;

    static readonly FramePhase[] phases = Enum.GetValues<FramePhase>();

    readonly List<Frame> frames = [];
    readonly TimeSpan[] spent = new TimeSpan[phases.Length];

    /// <param name="Time">Processor time of the game's thread, in milliseconds.</param>
    /// <param name="Collector">How long the garbage collector paused the frame, in milliseconds.</param>
    /// <param name="Slowest">The phase of the frame that took the most real time.</param>
    sealed record Frame(int Number, double Time, double RealTime, double Collector, FramePhase Slowest);

    public int Run()
    {
        using var sample = new SampleGame();
        using var window = SampleGame.Show();
        sample.LogIn(Step);
        StepFor(seconds: 2);
        Tell("start");
        SampleGame.Press("Header/Map");
        StepFor(War);
        var longest = Tell("map");
        SampleGame.End();
        if (longest > Longest) Console.WriteLine($"Fault: a frame took longer than {Longest} ms");
        return longest > Longest ? 1 : 0;
    }

    void StepFor(double seconds)
    {
        for (var end = Clock.PreciseRealTime + seconds; Clock.PreciseRealTime < end;) Step();
    }

    void Step()
    {
        foreach (var phase in phases) spent[(int)phase] = GameLoop.SpentIn(phase);
        var (start, used, collected) = (Stopwatch.GetTimestamp(), ThreadTime(), GC.GetTotalPauseDuration());
        GameLoop.Step((float)FrameTime);
        var (time, real) = (ThreadTime() - used, Stopwatch.GetElapsedTime(start));
        var slowest = phases.MaxBy(phase => GameLoop.SpentIn(phase) - spent[(int)phase]);
        frames.Add(new(frames.Count, time.TotalMilliseconds, real.TotalMilliseconds, (GC.GetTotalPauseDuration() - collected).TotalMilliseconds, slowest));
        // Rest a moment even after a long frame, because the other threads need time too.
        GameHost.Rest(Math.Max(0.001, FrameTime - Stopwatch.GetElapsedTime(start).TotalSeconds));
    }

    /// <summary>Prints the longest frames since the last call, and returns the time of the longest one in milliseconds.</summary>
    double Tell(string stage)
    {
        frames.Sort(static (a, b) => b.Time.CompareTo(a.Time));
        Console.WriteLine($"{stage,-8}{"ms",8}{"real",8}{"collector",12}   the longest of {frames.Count} frames, {frames[frames.Count / 2].Time:0.0} ms in the middle");
        foreach (var frame in frames.Take(Told)) Console.WriteLine($"{frame.Number,8}{frame.Time,8:0.0}{frame.RealTime,8:0.0}{frame.Collector,12:0.0}   {frame.Slowest}");
        var longest = frames[0].Time;
        frames.Clear();
        return longest;
    }

    static TimeSpan ThreadTime()
    {
        const int thisThread = 3;
        if (!OperatingSystem.IsLinux()) return Stopwatch.GetElapsedTime(0);
        var time = stackalloc long[2];
        _ = clock_gettime(thisThread, time);
        return TimeSpan.FromSeconds(time[0]) + TimeSpan.FromMicroseconds(time[1] / 1000.0);
    }

    [DllImport("libc")]
    static extern int clock_gettime(int clock, long* time);
}
