using Trelm.Map;

namespace Trelm.Benchmarks.Map;

/// <summary>A tile that comes into view (at most 0.25 ms), and a frame in which nothing does (at most 0.1 ms); neither makes garbage.</summary>
public class StreamedGround
{
    SectorManagerRuntime map = null!;
    SectorTileT<MapNode> tile = null!;
    Vector2 min, max;

    [GlobalSetup]
    public void Open()
    {
        map = MadeUpMap.Open().mapData!;
        (min, max) = (map.GetNodePosition(250, 150), map.GetNodePosition(330, 260));
        map.UpdateView(min, max, 0f, forceClearTile: false);
        map.LoadSector(0);
        tile = map.GetSector(0)!.GetTile(0)!;
    }

    [Benchmark]
    public void PrepareTile()
    {
        tile.PrepareTile(prepareForeground: true);
        tile.UnPrepareTile();
    }

    [Benchmark]
    public void StandingView() => map.UpdateView(min, max, 0f, forceClearTile: false);
}
