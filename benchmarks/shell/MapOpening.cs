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
    /// <summary>Seconds from one frame to the next.</summary>
    const double FrameTime = 1.0 / 30.0;

    /// <summary>Milliseconds that the longest frame may take.</summary>
    const double Limit = 33.0;

    /// <summary>Seconds to watch the map. By then the armies have met and have suffered losses.</summary>
    const int WarTime = 60;

    /// <summary>How many of the longest frames are printed.</summary>
    const int PrintedFrames = 12;

    static readonly FramePhase[] phases = Enum.GetValues<FramePhase>();

    readonly List<Frame> frames = [];

    /// <summary>The time that each phase had taken when the current frame began.</summary>
    readonly TimeSpan[] phaseTimesBefore = new TimeSpan[phases.Length];

    /// <param name="Time">Processor time of the game's thread, in milliseconds.</param>
    /// <param name="Collector">How long the garbage collector paused the frame, in milliseconds.</param>
    /// <param name="Slowest">The phase of the frame that took the most real time.</param>
    sealed record Frame(int Number, double Time, double RealTime, double Collector, FramePhase Slowest);

    /// <summary>Logs in, opens the map, watches the war there, and prints the longest frames. Returns 1 when one was too long.</summary>
    public int Run()
    {
        using var sample = new SampleGame();
        using var window = SampleGame.Show();
        sample.LogIn(Step);
        StepFor(seconds: 2);
        PrintLongest("start");
        SampleGame.Press("Header/Map");
        StepFor(WarTime);
        var longest = PrintLongest("map");
        SampleGame.End();
        if (longest <= Limit) return 0;
        Console.WriteLine($"Fault: a frame took longer than {Limit} ms");
        return 1;
    }

    void StepFor(double seconds)
    {
        for (var end = Clock.PreciseRealTime + seconds; Clock.PreciseRealTime < end;) Step();
    }

    /// <summary>Runs and measures one frame, and then waits until the next one is due.</summary>
    void Step()
    {
        foreach (var phase in phases) phaseTimesBefore[(int)phase] = GameLoop.GetTimeSpentIn(phase);
        var start = Stopwatch.GetTimestamp();
        var threadTimeBefore = ThreadTime();
        var collectorTimeBefore = GC.GetTotalPauseDuration();

        GameLoop.Step((float)FrameTime);

        var time = ThreadTime() - threadTimeBefore;
        var realTime = Stopwatch.GetElapsedTime(start);
        var slowest = phases.MaxBy(phase => GameLoop.GetTimeSpentIn(phase) - phaseTimesBefore[(int)phase]);
        var collectorTime = GC.GetTotalPauseDuration() - collectorTimeBefore;
        frames.Add(new(frames.Count, time.TotalMilliseconds, realTime.TotalMilliseconds, collectorTime.TotalMilliseconds, slowest));
        // Rest a moment even after a long frame, because the other threads need time too.
        GameHost.Rest(Math.Max(0.001, FrameTime - Stopwatch.GetElapsedTime(start).TotalSeconds));
    }

    /// <summary>Prints the longest frames since the last call, and returns the time of the longest one in milliseconds.</summary>
    double PrintLongest(string stage)
    {
        frames.Sort(static (a, b) => b.Time.CompareTo(a.Time));
        var median = frames[frames.Count / 2].Time;
        Console.WriteLine(
            $"{stage,-8}{"ms",8}{"real",8}{"collector",12}   the longest of {frames.Count} frames, {median:0.0} ms in the middle");
        foreach (var frame in frames.Take(PrintedFrames))
            Console.WriteLine($"{frame.Number,8}{frame.Time,8:0.0}{frame.RealTime,8:0.0}{frame.Collector,12:0.0}   {frame.Slowest}");
        var longest = frames[0].Time;
        frames.Clear();
        return longest;
    }

    /// <summary>Returns the processor time that this thread has used. On other systems than Linux, this is the real time.</summary>
    static TimeSpan ThreadTime()
    {
        const int CurrentThreadClock = 3;
        if (!OperatingSystem.IsLinux()) return Stopwatch.GetElapsedTime(0);
        var time = stackalloc long[2];
        _ = clock_gettime(CurrentThreadClock, time);
        return TimeSpan.FromSeconds(time[0]) + TimeSpan.FromMicroseconds(time[1] / 1000.0);
    }

    [DllImport("libc")]
    static extern int clock_gettime(int clock, long* time);
}
