using System.Diagnostics;
using Trelm.Content;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures loading 5,000 assets while frames go on. Prints the longest frame of each run, and how long the garbage collector paused that
/// frame. Limit: 33 ms. A collection takes about 10 ms, and far longer when other programs use the same processor cores.
/// </summary>
public class ManyRequests
{
    SampleBundles bundles = null!;

    /// <summary>The longest frame of each run, and how long the garbage collector paused it, in milliseconds.</summary>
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
        var times = longest.Select(static time => $"{time.Frame:0} ({time.Collector:0})");
        Console.WriteLine($"// Longest frame of each run in ms: {string.Join(", ", times)}");
        bundles.Dispose();
        DrawingScene.Leave();
    }

    /// <summary>Requests all assets at once, and runs frames until the last one has arrived.</summary>
    [Benchmark]
    public void LoadAll()
    {
        var assetsLeft = bundles.Paths.Count;
        ResourcesMgr.Instance.UnloadAll();
        // Collect the garbage of the last run now. Otherwise the collection would interrupt the first frame of this run.
        GC.Collect();
        longest.Add(default);
        var start = Stopwatch.GetTimestamp();
        var collectorTimeBefore = GC.GetTotalPauseDuration();
        foreach (var path in bundles.Paths) ResourcesMgr.Instance.LoadAsync<EngineObject>(path, _ => assetsLeft--);
        while (assetsLeft > 0)
        {
            GameLoop.Step();
            var frame = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            if (frame > longest[^1].Frame)
            {
                var collector = GC.GetTotalPauseDuration() - collectorTimeBefore;
                longest[^1] = (frame, collector.TotalMilliseconds);
            }
            // Wait a moment, as between real frames. The threads that read the assets go on meanwhile.
            Thread.Sleep(1);
            start = Stopwatch.GetTimestamp();
            collectorTimeBefore = GC.GetTotalPauseDuration();
        }
    }
}
