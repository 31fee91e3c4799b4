using Trelm.Map;

namespace Trelm.Tests;

public sealed class StreamingTests : MapFixture
{
    const int Tile = 30;

    [Fact]
    public void Ground_comes_with_the_view_in_the_same_frame_and_goes_a_while_after_it()
    {
        var map = Open("strip", 20 * Tile, Tile);
        Look(map, 15);
        Assert.Equal([0, 1], Prepared(map));            // with a margin of 20 nodes around the view
        Look(map, 15 + 2 * Tile);
        Assert.Equal([0, 1, 2, 3], Prepared(map));      // one tile around it stays
        Pass(14f, map, 15 + 5 * Tile);
        Assert.Equal([0, 1, 2, 3, 4, 5, 6], Prepared(map));
        Pass(2f, map, 15 + 5 * Tile);
        Assert.Equal([3, 4, 5, 6], Prepared(map));
        map.UpdateView(map.GetNodePosition(15, 15), map.GetNodePosition(15, 15), 0f, forceClearTile: true);
        Assert.Equal([0, 1], Prepared(map));
        Look(map, -500);
        Assert.Empty(Errors);
    }

    [Theory]
    [InlineData(16, 16)]
    [InlineData(20, 3)]         // more than may stay: only those in view and the one asked for ahead do
    public void Idle_sectors_stay_while_they_are_few(int sectors, int left)
    {
        var map = Open("strip", sectors * Tile, Tile);
        for (var i = 0; i < sectors; i++) Look(map, 15 + i * Tile);
        Assert.Equal(sectors, Loaded(map));
        Pass(100f, map, 15);
        Assert.Equal(sectors, Loaded(map));
        Pass(60f, map, 15);
        Assert.Equal(left, Loaded(map));
        Look(map, 15 + 10 * Tile);
        Assert.True(map.GetNode(15 + 10 * Tile, 15).isValid);
    }

    [Fact]
    public void Files_are_asked_for_before_their_ground_is_needed()
    {
        const string path = "assets/strip.tdata/sectors/sector_2.bytes";
        Install(new() { ["map"] = [] }, (path, "map"));
        SectorManagerRuntime map = new(null, null);
        map.Load("assets/strip.asset", "assets/strip.tdata", 1f);
        map.Create(3 * Tile, Tile, Tile, Tile, 1, 1, seed: 0, innerRadius: 1f, createFolder: false);
        Look(map, 12);
        RunUntil(static () => Manager.GetAsset<TextAsset>(path) is not null);
        Assert.False(map.GetSector(2)!.isLoaded);
    }

    [Fact]
    public void A_standing_view_makes_no_garbage()
    {
        var map = Open("square", 5 * Tile, 5 * Tile);
        Vector2 min = map.GetNodePosition(20, 20), max = map.GetNodePosition(100, 90);
        for (var i = 0; i < 100; i++) map.UpdateView(min, max, 0f, forceClearTile: false);
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 100; i++) map.UpdateView(min, max, 0f, forceClearTile: false);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public void A_walk_visits_what_is_in_memory_tile_by_tile()
    {
        var map = Open("square", 4 * Tile, 4 * Tile);
        map.UpdateView(map.GetNodePosition(15, 5), map.GetNodePosition(15, 5), 0f, forceClearTile: false);
        var visited = new List<Int2>();
        map.TraveNodeInRange(new(-3, 28), new(31, 29), (Int2 coord, in MapNode _) => visited.Add(coord));
        Assert.Equal(64, visited.Count);
        Assert.Equal((new Int2(0, 28), new Int2(0, 29), new Int2(30, 28)), (visited[0], visited[30], visited[60]));
        visited.Clear();
        map.TraveNodeInRange(new(60, 60), new(500, 500), (Int2 coord, in MapNode _) => visited.Add(coord));
        Assert.Empty(visited);
    }

    SectorManagerRuntime Open(string name, int width, int height)
    {
        var map = Publish(Create(name, width, height, Tile));
        Assert.True(map.Init(1f, editorMode: false, null));
        return map.mapData!;
    }

    static void Look(SectorManagerRuntime map, int column)
    {
        var place = map.GetNodePosition(column, 15);
        map.UpdateView(place, place, 0f, forceClearTile: false);
    }

    static void Pass(float seconds, SectorManagerRuntime map, int column)
    {
        for (; seconds > 0f; seconds--)
        {
            GameLoop.Step(1f);
            Look(map, column);
        }
    }

    static IEnumerable<int> Prepared(SectorManagerRuntime map) =>
        Enumerable.Range(0, map.config.sectorsPerMap).Where(i => map.GetSector(i)!.GetTile(0) is { isPrepared: true });

    static int Loaded(SectorManagerRuntime map) => Enumerable.Range(0, map.config.sectorsPerMap).Count(i => map.GetSector(i)!.isLoaded);
}
