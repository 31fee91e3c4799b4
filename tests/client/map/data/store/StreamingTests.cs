using Trelm.Map;

namespace Trelm.Tests;

/// <summary>
/// Tests which parts of a map are in memory while the view moves. Each sector has a single tile of 30 x 30 nodes, so tiles and sectors have
/// the same index.
/// </summary>
public sealed class StreamingTests : MapFixture
{
    const int TileSize = 30;

    [Fact]
    public void Tiles_are_unpacked_in_the_frame_in_which_they_are_needed_and_released_later()
    {
        var map = OpenMap("strip", 20 * TileSize, TileSize);
        MoveView(map, 15);
        Assert.Equal([0, 1], UnpackedTiles(map));               // The view has a margin of 20 nodes.
        MoveView(map, 15 + 2 * TileSize);
        Assert.Equal([0, 1, 2, 3], UnpackedTiles(map));

        // Tiles are released 15 seconds after they were last needed. One tile on each side of the view is always kept.
        ShowFor(14f, map, 15 + 5 * TileSize);
        Assert.Equal([0, 1, 2, 3, 4, 5, 6], UnpackedTiles(map));
        ShowFor(2f, map, 15 + 5 * TileSize);
        Assert.Equal([3, 4, 5, 6], UnpackedTiles(map));

        map.UpdateView(map.GetNodePosition(15, 15), map.GetNodePosition(15, 15), 0f, forceClearTile: true);
        Assert.Equal([0, 1], UnpackedTiles(map));
        MoveView(map, -500);
        Assert.Empty(Errors);
    }

    [Theory]
    [InlineData(16, 16)]
    [InlineData(20, 3)]         // With more than 16 sectors, only those in view and the next one remain.
    public void Unused_sectors_are_unloaded_only_if_there_are_many(int sectorCount, int remainingCount)
    {
        var map = OpenMap("strip", sectorCount * TileSize, TileSize);
        for (var i = 0; i < sectorCount; i++) MoveView(map, 15 + i * TileSize);
        Assert.Equal(sectorCount, LoadedSectorCount(map));
        ShowFor(100f, map, 15);
        Assert.Equal(sectorCount, LoadedSectorCount(map));
        ShowFor(60f, map, 15);
        Assert.Equal(remainingCount, LoadedSectorCount(map));

        // An unloaded sector is loaded again when it comes into view.
        MoveView(map, 15 + 10 * TileSize);
        Assert.True(map.GetNode(15 + 10 * TileSize, 15).isValid);
    }

    [Fact]
    public void Sector_file_is_loaded_before_the_sector_comes_into_view()
    {
        const string Path = "assets/strip.tdata/sectors/sector_2.bytes";
        Install(new() { ["map"] = [] }, (Path, "map"));
        var map = new SectorManagerRuntime(null, null);
        map.Load("assets/strip.asset", "assets/strip.tdata", 1f);
        map.Create(3 * TileSize, TileSize, TileSize, TileSize, 1, 1, seed: 0, innerRadius: 1f, createFolder: false);
        MoveView(map, 12);
        RunUntil(static () => Manager.GetAsset<TextAsset>(Path) is not null);
        Assert.False(map.GetSector(2)!.isLoaded);
    }

    [Fact]
    public void Update_without_a_moving_view_allocates_nothing()
    {
        var map = OpenMap("square", 5 * TileSize, 5 * TileSize);
        var min = map.GetNodePosition(20, 20);
        var max = map.GetNodePosition(100, 90);
        for (var i = 0; i < 100; i++) map.UpdateView(min, max, 0f, forceClearTile: false);
        var allocatedBefore = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 100; i++) map.UpdateView(min, max, 0f, forceClearTile: false);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - allocatedBefore);
    }

    [Fact]
    public void Unpacked_nodes_in_a_rectangle_are_visited_tile_by_tile()
    {
        var map = OpenMap("square", 4 * TileSize, 4 * TileSize);
        map.UpdateView(map.GetNodePosition(15, 5), map.GetNodePosition(15, 5), 0f, forceClearTile: false);
        var visitedNodes = new List<Int2>();
        map.TraveNodeInRange(new(-3, 28), new(31, 29), (Int2 coord, in MapNode _) => visitedNodes.Add(coord));

        // Two rows of 30 nodes in the first tile come first, and then two rows of two nodes in the next one.
        Assert.Equal(64, visitedNodes.Count);
        Assert.Equal(new(0, 28), visitedNodes[0]);
        Assert.Equal(new(0, 29), visitedNodes[30]);
        Assert.Equal(new(30, 28), visitedNodes[60]);

        visitedNodes.Clear();
        map.TraveNodeInRange(new(60, 60), new(500, 500), (Int2 coord, in MapNode _) => visitedNodes.Add(coord));
        Assert.Empty(visitedNodes);
    }

    SectorManagerRuntime OpenMap(string name, int width, int height)
    {
        var map = Publish(Create(name, width, height, TileSize));
        Assert.True(map.Init(1f, editorMode: false, null));
        return map.mapData!;
    }

    /// <summary>Moves the view to a node in row 15, and updates the map once.</summary>
    static void MoveView(SectorManagerRuntime map, int column)
    {
        var position = map.GetNodePosition(column, 15);
        map.UpdateView(position, position, 0f, forceClearTile: false);
    }

    /// <summary>Updates the map once per second, with the view at the same node.</summary>
    static void ShowFor(float seconds, SectorManagerRuntime map, int column)
    {
        for (; seconds > 0f; seconds--)
        {
            GameLoop.Step(1f);
            MoveView(map, column);
        }
    }

    static IEnumerable<int> UnpackedTiles(SectorManagerRuntime map) =>
        Enumerable.Range(0, map.config.sectorsPerMap).Where(i => map.GetSector(i)!.GetTile(0) is { isPrepared: true });

    static int LoadedSectorCount(SectorManagerRuntime map) =>
        Enumerable.Range(0, map.config.sectorsPerMap).Count(i => map.GetSector(i)!.isLoaded);
}
