using Trelm.Sample.Build;

namespace Trelm.Benchmarks;

/// <summary>All clips of all figures become textures: half a second at most.</summary>
public class BakeFigures
{
    [GlobalSetup]
    public void SetUp() => MainThread.Claim();

    [Benchmark]
    public void All()
    {
        foreach (var file in SourceTree.Read([SampleGame.Sample])) file.Prepare?.Invoke();
    }
}
