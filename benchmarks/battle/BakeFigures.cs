using Trelm.Sample.Build;

namespace Trelm.Benchmarks;

/// <summary>Measures baking all animation clips of all figures into textures. Limit: 0.5 s.</summary>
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
