using Trelm.Map;

namespace Trelm.Benchmarks.Map;

/// <summary>
/// Measures a map tile that comes into view (limit: 0.25 ms), and a frame in which the view stands still (limit: 0.1 ms). Neither may make
/// garbage.
/// </summary>
public class StreamedGround
{
    SectorManagerInstance map = null!;
    SectorTileT<MapNode> tile = null!;
    Vector2 min, max;

    /// <summary>Opens the test map, loads the ground around the view, and finds a tile that is out of view.</summary>
    [GlobalSetup]
    public void Open()
    {
        World2D world = new();
        map = new(world, MadeUpMap.Open(world), 0);
        map.Teleport(0, 0, default);
        (min, max) = (map.GetNodePosition(250, 150), map.GetNodePosition(330, 260));
        // The first update for this view loads the ground there. Later updates find nothing new.
        StandingView();
        map.mapData.LoadSector(0);
        tile = map.mapData.GetSector(0)!.GetTile(0)!;
    }

    /// <summary>Unpacks the nodes of a tile and prepares its decorations, as when it comes into view. Then releases both.</summary>
    [Benchmark]
    public void PrepareTile()
    {
        tile.PrepareTile(prepareForeground: true);
        tile.UnPrepareTile();
    }

    /// <summary>Updates the map for a view that does not move.</summary>
    [Benchmark]
    public void StandingView() => map.Update(min, max, 0f, forceClearTile: false);
}
