using Trelm.Sample.Build;

namespace Trelm.Benchmarks.Map;

/// <summary>All maps of the sample are made anew whenever code changes: a second at most.</summary>
public class AllMaps
{
    static readonly string maps = SampleGame.Sample + "/assets/trelm/maps";

    [GlobalSetup] public void Open() => MainThread.Claim();

    [Benchmark] public int Isle() => Make("isle.island", IslandMap.AssetsOf);
    [Benchmark] public int Mines() => Make("mines.island", IslandMap.AssetsOf);
    [Benchmark] public int World() => Make("world/world.continent", Continent.AssetsOf);

    static int Make(string name, Func<SourceFile, IEnumerable<SourceFile>> assetsOf)
    {
        var assets = assetsOf(SourceFile.From($"assets/trelm/maps/{name}", $"{maps}/{name}")).ToList();
        foreach (var asset in assets) asset.Prepare?.Invoke();
        return assets.AsParallel().Sum(asset => asset.Make().Length);
    }
}
