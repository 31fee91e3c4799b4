using System.Diagnostics;
using Trelm.Content;

namespace Trelm.Benchmarks;

/// <summary>
/// Loads 5,000 assets while frames go on, and tells how long the longest frame of each run was, and how long the garbage collector stopped it: none may last over 33 ms.
/// A collection takes about 10 ms, and far more when other programs want the same cores.
/// </summary>
public class ManyRequests
{
    SampleBundles bundles = null!;
    readonly List<(double Frame, double Collector)> longest = [];

    [GlobalSetup]
    public void SetUp()
    {
        DrawingScene.Open();
        bundles = new(5000);
    }

    [GlobalCleanup]
    public void CleanUp()
    {
        Console.WriteLine($"// Longest frame of each run in ms: {string.Join(", ", longest.Select(time => $"{time.Frame:0} ({time.Collector:0})"))}");
        bundles.Dispose();
        DrawingScene.Leave();
    }

    [Benchmark]
    public void LoadAll()
    {
        var left = bundles.Paths.Count;
        ResourcesMgr.Instance.UnloadAll();
        // what the last run left behind would stop the first frame of this one
        GC.Collect();
        longest.Add(default);
        var (start, collected) = (Stopwatch.GetTimestamp(), GC.GetTotalPauseDuration());
        foreach (var path in bundles.Paths) ResourcesMgr.Instance.LoadAsync<EngineObject>(path, _ => left--);
        while (left > 0)
        {
            GameLoop.Step();
            var frame = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            if (frame > longest[^1].Frame) longest[^1] = (frame, (GC.GetTotalPauseDuration() - collected).TotalMilliseconds);
            // the rest of a real frame, in which the readers go on
            Thread.Sleep(1);
            (start, collected) = (Stopwatch.GetTimestamp(), GC.GetTotalPauseDuration());
        }
    }
}
