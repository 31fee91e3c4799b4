using Trelm.Sample.Build;

namespace Trelm.Benchmarks.Map;

/// <summary>Measures making the sample's maps, which the build repeats whenever code changes. Limit: 1 s for all maps.</summary>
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
