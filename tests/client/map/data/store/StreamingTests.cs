using Trelm.Map;

namespace Trelm.Tests;

/// <summary>
/// Tests which parts of a map are in memory while the view moves. Each sector has a single tile of 30 x 30 nodes, so tiles and sectors have
/// the same index.
/// </summary>
public sealed class StreamingTests : MapFixture
{
    const int TileSize = 30;

    /// <summary>Column in the middle of the first tile.</summary>
    const int Middle = TileSize / 2;

    [Fact]
    public void Tiles_are_unpacked_in_the_frame_in_which_they_are_needed_and_released_later()
    {
        // The view is a single node in the middle of a tile, which has 30 columns. With a margin of 20 nodes, it needs the neighbouring
        // tiles, too. Tiles that are no longer needed stay for a while.
        var map = OpenMap("strip", width: 20 * TileSize, height: TileSize);
        MoveView(map, Middle);
        Assert.Equal([0, 1], UnpackedTiles(map));
        MoveView(map, Middle + 2 * TileSize);
        Assert.Equal([0, 1, 2, 3], UnpackedTiles(map));

        // Tiles are released 15 seconds after they were last needed. A view in tile 5 needs the tiles 4 to 6. One more tile on each side is
        // always kept, so tile 3 stays, too.
        ShowFor(14f, map, Middle + 5 * TileSize);
        Assert.Equal([0, 1, 2, 3, 4, 5, 6], UnpackedTiles(map));
        ShowFor(2f, map, Middle + 5 * TileSize);
        Assert.Equal([3, 4, 5, 6], UnpackedTiles(map));

        // The tiles can also be released without waiting.
        map.UpdateView(map.GetNodePosition(Middle, Middle), map.GetNodePosition(Middle, Middle), delatTime: 0f, forceClearTile: true);
        Assert.Equal([0, 1], UnpackedTiles(map));

        // A view outside of the map is no error.
        MoveView(map, column: -500);
        Assert.Empty(Errors);
    }

    [Theory]
    [InlineData(16, 16)]
    [InlineData(20, 3)]         // With more than 16 sectors, only the first three remain.
    public void Unused_sectors_are_unloaded_only_if_there_are_many(int sectorCount, int remainingCount)
    {
        // Move over the whole map, and load each sector. A sector of this map is a single tile.
        var map = OpenMap("strip", width: sectorCount * TileSize, height: TileSize);
        for (var i = 0; i < sectorCount; i++) MoveView(map, Middle + i * TileSize);
        Assert.Equal(sectorCount, LoadedSectorCount(map));

        // Stay in the middle of the first sector. The view with its margin needs the first two sectors. The next one is also kept, in case
        // the view moves back. So three sectors are in use. The others are unloaded after 120 seconds without use, but only if there are
        // more than 16 sectors.
        ShowFor(100f, map, Middle);
        Assert.Equal(sectorCount, LoadedSectorCount(map));
        ShowFor(60f, map, Middle);
        Assert.Equal(remainingCount, LoadedSectorCount(map));

        // An unloaded sector is loaded again when it comes into view.
        MoveView(map, Middle + 10 * TileSize);
        Assert.True(map.GetNode(Middle + 10 * TileSize, Middle).isValid);
    }

    [Fact]
    public void Sector_file_is_loaded_before_the_sector_comes_into_view()
    {
        // Install the bundle "map", which contains only the file of sector 2. The sector begins at column 60.
        const string Path = "assets/strip.tdata/sectors/sector_2.bytes";
        Install(new() { ["map"] = [] }, (Path, "map"));
        var map = new SectorManagerRuntime(info: null, world: null);
        map.Load("assets/strip.asset", "assets/strip.tdata", innerRadius: 1f);

        // The manifest, which has the sizes of a map, is missing here. So set them: three sectors with a single tile each.
        map.Create(
            w: 3 * TileSize, h: TileSize, tileX: TileSize, tileY: TileSize, sectorX: 1, sectorY: 1,
            seed: 0, innerRadius: 1f, createFolder: false);

        // The view in column 12 needs the next 20 columns. Files are loaded one tile earlier, which has 30 columns. So the file with column
        // 12 + 20 + 30 = 62 is loaded, which is that of sector 2. The sector itself is loaded only when the view needs it.
        MoveView(map, column: 12);
        RunUntil(static () => Manager.GetAsset<TextAsset>(Path) is not null);
        Assert.False(map.GetSector(2)!.isLoaded);
    }

    [Fact]
    public void Update_without_a_moving_view_allocates_nothing()
    {
        var map = OpenMap("square", width: 5 * TileSize, height: 5 * TileSize);
        var min = map.GetNodePosition(20, 20);
        var max = map.GetNodePosition(100, 90);

        // The first updates load the tiles, and fill the pools and lists.
        for (var i = 0; i < 100; i++) map.UpdateView(min, max, delatTime: 0f, forceClearTile: false);
        var allocatedBefore = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 100; i++) map.UpdateView(min, max, delatTime: 0f, forceClearTile: false);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - allocatedBefore);
    }

    [Fact]
    public void Unpacked_nodes_in_a_rectangle_are_visited_tile_by_tile()
    {
        // The view is a single node in the first tile. With its margin of 20 nodes, it also needs the second tile, but no tile of the
        // second row.
        var map = OpenMap("square", width: 4 * TileSize, height: 4 * TileSize);
        map.UpdateView(map.GetNodePosition(15, 5), map.GetNodePosition(15, 5), delatTime: 0f, forceClearTile: false);
        var visitedNodes = new List<Int2>();
        map.TraveNodeInRange(new(-3, 28), new(31, 29), (Int2 coord, in MapNode _) => visitedNodes.Add(coord));

        // The rectangle begins outside of the map, and has two rows. In each row, it contains all 30 nodes of the first tile and two nodes
        // of the second tile. Both rows of the first tile are visited before those of the second tile.
        Assert.Equal(2 * TileSize + 2 * 2, visitedNodes.Count);
        Assert.Equal(new(0, 28), visitedNodes[0]);
        Assert.Equal(new(0, 29), visitedNodes[TileSize]);
        Assert.Equal(new(TileSize, 28), visitedNodes[2 * TileSize]);

        // The tiles in this rectangle are not unpacked.
        visitedNodes.Clear();
        map.TraveNodeInRange(new(60, 60), new(500, 500), (Int2 coord, in MapNode _) => visitedNodes.Add(coord));
        Assert.Empty(visitedNodes);
    }

    SectorManagerRuntime OpenMap(string name, int width, int height)
    {
        var map = Publish(Create(name, width, height, TileSize));
        Assert.True(map.Init(innerRadius: 1f, editorMode: false, world: null));
        return map.mapData!;
    }

    /// <summary>Moves the view to a node in row 15, and updates the map once.</summary>
    static void MoveView(SectorManagerRuntime map, int column)
    {
        var position = map.GetNodePosition(column, 15);
        map.UpdateView(position, position, delatTime: 0f, forceClearTile: false);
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
