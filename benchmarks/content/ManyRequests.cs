using System.Diagnostics;
using BenchmarkDotNet.Attributes;
using Trelm.Content;
using Trelm.Engine;

namespace Trelm.Benchmarks;

/// <summary>Loads 5,000 assets while frames go on, and tells how long the longest frame of each run was: none may last over 33 ms.</summary>
public class ManyRequests
{
    SampleBundles bundles = null!;
    readonly List<double> longest = [];

    [GlobalSetup]
    public void SetUp()
    {
        DrawingScene.Open();
        bundles = new(5000);
    }

    [GlobalCleanup]
    public void CleanUp()
    {
        Console.WriteLine($"// Longest frame of each run in ms: {string.Join(", ", longest.Select(time => time.ToString("0")))}");
        bundles.Dispose();
        DrawingScene.Leave();
    }

    [Benchmark]
    public void LoadAll()
    {
        var left = bundles.Paths.Count;
        ResourcesMgr.Instance.UnloadAll();
        longest.Add(0);
        var start = Stopwatch.GetTimestamp();
        foreach (var path in bundles.Paths) ResourcesMgr.Instance.LoadAsync<EngineObject>(path, _ => left--);
        while (left > 0)
        {
            GameLoop.Step();
            longest[^1] = Math.Max(longest[^1], Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            // the rest of a real frame, in which the readers go on
            Thread.Sleep(1);
            start = Stopwatch.GetTimestamp();
        }
    }
}
