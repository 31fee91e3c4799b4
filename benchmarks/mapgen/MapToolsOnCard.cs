using Trelm.MapGen;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures the map tools that run on the graphics card: one pass over 5,000 circles that push each other apart, and the coast of one map
/// sector.
/// </summary>
public class MapToolsOnCard
{
    const int Sector = 100;

    /// <summary>The nodes of a map sector as they are stored: land, or ocean with its bit set.</summary>
    readonly short[] nodes = [.. Enumerable.Range(0, Sector * Sector).Select(MakeNode)];
    CirclePackingGenerator packing = null!;
    CoastlineGenerator coast = null!;

    /// <summary>Returns a node of a landscape with rounded bays: 0 for land, or the bit for ocean.</summary>
    static short MakeNode(int index)
    {
        var isLand = MathF.Sin(index % Sector * 0.07f) + MathF.Cos(index / Sector * 0.05f) > 0.3f;
        return (short)(isLand ? 0 : 1 << 11);
    }

    /// <summary>Prepares both tools, and a map of one sector for the coast.</summary>
    [GlobalSetup]
    public void Start()
    {
        DrawingScene.Open();
        packing = new();
        coast = new();
        var map = new Trelm.Map.MapInfo();
        map.Create(
            width: Sector, height: Sector, nodesPerTileX: Sector, nodesPerTileY: Sector, tilesPerSectorX: 1, tilesPerSectorY: 1);
        map.LoadAll(editor: true);
        coast.PreProcess(map.mapDataEditor!);
    }

    [GlobalCleanup] public void CleanUp() => DrawingScene.Leave();

    /// <summary>Measures one pass. The whole call takes about 36 passes, by which the time is divided.</summary>
    [Benchmark(OperationsPerInvoke = 36)]
    public void PackCircles() =>
        packing.GenerateRandom(
            Vector2.Zero, size: new(MathF.Sqrt(5000f * 8f)), gapRange: new(0.1f, 0.5f), radius: 1f, density: 0.5f, seed: 3);

    [Benchmark] public void Coast() => coast.GenerateCoastlineCS(nodes, default);
}
