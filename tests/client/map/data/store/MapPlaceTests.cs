using System.Collections;
using Trelm.Battle;
using Trelm.Map;
using Trelm.Shell;

namespace Trelm.Tests;

/// <summary>A map of 32 x 32 nodes that begins at node (100, 40) of the world.</summary>
public sealed class MapPlaceTests : MapFixture
{
    static readonly Int2 pivot = new(100, 40);
    readonly World2D world = new();
    readonly MapInfo made, map;
    readonly SectorManagerInstance place;

    public MapPlaceTests()
    {
        World2D.InitHexgonMap(640, 400, 2.5f);
        made = Create("town", 32, 32, 32);
        var store = made.mapDataEditor!;
        store.SetNode(3, 4, new() { isObstructed = true }, markDirty: true);
        store.SetNode(5, 5, new() { terrainType = TerrainType.Forest }, markDirty: true);
        var villages = new AreaCollection
        {
            size = new(32, 32), areaIds = new ushort[32 * 32], areaTags = [new BitArray(0), new BitArray(32) { [0] = true }],
            areas = [new() { centerX = 6, centerY = 7, totalCount = 1, validCount = 1 }],
            fogBoxes = [new() { id = 3, x = 6, y = 7 }, new() { id = 4, x = 20, y = 7 }],
            fogBuildings = [new() { id = 9, x = 20, y = 7 }],
        };
        villages.areaIds[6 + 7 * 32] = 1;
        store.AddComponent(villages);
        map = Publish(made);
        map.Init(2.5f, editorMode: false, null);
        place = new(world, map, 7);
        place.Teleport(pivot.X, pivot.Y, new(6000f, 18000f));
        map.mapData!.LoadSector(0);
        map.mapData.GetSector(0)!.PrepareAllTiles();
    }

    [Fact]
    public void Nodes_of_the_world_are_those_of_the_map_from_its_pivot_on()
    {
        Assert.Equal(new Vector2(12000f, 36000f), place.worldMin + place.worldMax);
        Assert.Equal((true, false, true, false), (place.IsInMap(100, 40), place.IsInMap(99, 40), place.IsInMap(131, 71), place.IsInMap(131, 72)));
        var centre = place.GetNodePosition(3, 4);
        Assert.Equal(new(3, 4), place.GetNodeCoord(centre.X, centre.Y));
        Assert.Equal(0f, Vector2.Distance(place.HexOrigin, place.GetNodePosition(0, 0)));
        Assert.Equal((false, true, false), (place.IsReachable(103, 44), place.IsReachable(104, 44), place.IsReachable(3, 4)));
        Assert.Equal((true, false, true), (place.RemoveForest(105, 45), place.RemoveForest(104, 44), place.RemoveForest(0, 0)));
    }

    [Fact]
    public void A_node_lies_on_its_own_map_whichever_is_shown()
    {
        Manager.AddAsset("town", map);
        var shown = new GameObject("world").Add<World2D>();
        var (first, second) = (shown.LoadMap(1, "town", 0, 0, 0)!, shown.LoadMap(2, "town", 32, 0, 1)!);
        Assert.Equal(first, shown.mapInst);
        Assert.Equal((first.GetNodePosition(3, 4), second.GetNodePosition(3, 4)), (shown.GetPosition(3, 4), shown.GetPosition(35, 4)));
        Assert.Equal((false, true), (shown.IsReachable(35, 4), shown.IsReachable(36, 4)));
        shown.SetCurrentMap(2);
        var place = shown.GetPosition(35, 4);
        Assert.Equal(new(35, 4), shown.GetNodeCoord(place.X, place.Y));
    }

    [Fact]
    public void Who_gets_another_way_on_a_bridge_stays_in_the_column()
    {
        var shown = new GameObject("world").Add<World2D>();
        var ground = shown.LoadMapInfo(Publish(made)).mapData;
        ground.LoadSector(0);
        ground.GetSector(0)!.PrepareAllTiles();
        MapMgr.Instance.CreateMapArea();
        var (west, bridge, east) = (shown.GetNodeIndex(2, 4), shown.GetNodeIndex(3, 4), shown.GetNodeIndex(4, 4));
        Assert.True(IsNarrow(bridge, troop: bridge, way: east));
        Assert.True(IsNarrow(west, troop: east, way: east));    // he has yet to cross it
        Assert.True(IsNarrow(east, troop: east, way: bridge));
        Assert.False(IsNarrow(east, troop: east, way: east));

        static bool IsNarrow(uint place, uint troop, uint way)
        {
            InstancedTank tank = new() { m_position = AreaUtil.CalcAreaPos(place), Troop = new() { _pos = AreaUtil.CalcAreaPos(troop) }, _moveTargetAreaId = [way] };
            tank.LookForBridges();
            return tank.isWayNarrow;
        }
    }

    [Fact]
    public void Villages_are_found_by_the_nodes_of_the_world()
    {
        Assert.Equal((0, -1), (place.GetAreaIdx(106, 47), place.GetAreaIdx(107, 47)));
        Assert.Equal(new(106, 47), place.GetAreaCenterCoord(106, 47));
        Assert.Equal((106u + 47u * 640u, 0u), (place.GetAreaCenterIndex(106, 47), place.GetAreaCenterIndex(0, 0)));
        Assert.Equal((false, true, false, false), (place.IsWithinAreaTag(0, 0), place.IsWithinAreaTag(0, 1), place.IsWithinAreaTag(0, 2), place.IsWithinAreaTag(1, 1)));
        List<AreaFogPoint> found = [new()];
        place.GetFogBoxes(found, place.GetNodePosition(0, 0), place.GetNodePosition(6, 7));
        Assert.Equal(3, Assert.Single(found).id);
        place.GetFogBuildings(found, place.worldMin, place.worldMax);
        Assert.Equal(9, Assert.Single(found).id);
        place.GetFogBuildings(found, place.worldMin, place.GetNodePosition(12, 12));
        Assert.Empty(found);
    }

    [Fact]
    public void Scripts_count_villages_from_one()
    {
        new GameObject("world").Add<World2D>().LoadMapInfo(Publish(made)).mapData.LoadSector(0);
        MapMgr.Instance.CreateMapArea();
        LuaAssistantAreaUtil.ExpandVillageUnion(0, 5, 1, isBase: true, animating: true);
        Assert.Equal((false, true, false), (LuaAssistantAreaUtil.IsConnectedToUnion(0, 5, 0), LuaAssistantAreaUtil.IsConnectedToUnion(0, 5, 1), LuaAssistantAreaUtil.IsConnectedToUnion(0, 5, 2)));
        Assert.Equal((new(0f, 1f), new Int2(6, 7)), (LuaAssistantAreaUtil.GetCityVillageId(6, 7), LuaAssistantAreaUtil.GetAreaFromIdx(0, 0)));
        LuaAssistantAreaUtil.InitUnion(0, 6, [1], []);
        Assert.True(LuaAssistantAreaUtil.IsConnectedToUnion(0, 6, 1));
    }

    [Fact]
    public void A_map_counts_its_places()
    {
        Assert.Equal(2, map.refCount);
        new SectorManagerInstance(world, map, 8).Dispose();
        place.Dispose();
        Assert.Equal(1, map.refCount);
    }

    [Fact]
    public void Chunks_follow_the_view_with_two_around_it()
    {
        Assert.Equal(new(4, 4), place.chunksPerMap);
        Assert.Equal((new Int2(-1, -1), Int2.Zero), (place.GetChunkCoord(5900f, 17900f, clamped: false), place.GetChunkCoord(0f, 0f, clamped: true)));
        Look(0, 0);
        Assert.Equal([0], Front());
        Look(2, 2);
        Assert.Equal([0, 10], Front());
        Look(3, 3);
        Assert.Equal([10, 15], Front());
        place.UpdateChunk(place.worldMin - new Vector2(500f), place.worldMax + new Vector2(500f), 3f);
        Assert.Equal(16, Front().Count());
        place.CleanForegrounds();
        Assert.Empty(place.chunks);
        // where the world bends, more of it comes into view ahead
        world.curvedOffset = 20f;
        Look(3, 0);
        Assert.Equal([2, 3], Front());
    }

    [Fact]
    public void A_territory_that_goes_ends_what_was_changing()
    {
        var land = place.collectionInst!;
        place.UpdateArea([], default, default);
        land.ExpandUnion(1, 0, isBase: true, animating: true);
        var anim = Assert.Single(land.GetUnion(1, createIfNotExist: false)!.unionAnims);
        Assert.NotNull(anim.gradientRT);
        land.ClearUnions();
        Assert.Null(anim.gradientRT);
    }

    [Fact]
    public void What_changes_hands_while_nobody_looks_has_changed()
    {
        world.unionBorderThreshold = new(new CurveKey(0f, 0f), new CurveKey(9f, 1f));
        var land = place.collectionInst!;
        land.ExpandUnion(1, 0, isBase: true, animating: true);
        var changes = land.GetUnion(1, createIfNotExist: false)!.unionAnims;
        Assert.Empty(changes);
        place.UpdateArea([], default, default);
        land.CollapseUnion(1, 0, animating: true);
        Assert.Single(changes);
        // another map is shown for a while
        GameLoop.Step();
        GameLoop.Step();
        place.UpdateArea([], default, default);
        Assert.Empty(changes);
    }

    [Fact]
    public void Decorations_are_asked_for_where_the_view_goes()
    {
        Move(1, -8f);
        Assert.Equal([0], Front());
        Move(1, -5f);
        Assert.Equal([0, 1], Front());
        Move(3, 8f);
        Assert.Equal([1, 3], Front());
        Move(3, 5f);
        Assert.Equal([1, 2, 3], Front());

        void Move(int column, float x)
        {
            var at = place.GetChunkPosition(column, 0, pivotToCenter: false) + new Vector2(x, 5f);
            place.Update(at, at, 0f, forceClearTile: false);
        }
    }

    void Look(int x, int y)
    {
        var middle = place.GetChunkPosition(x, y, pivotToCenter: true);
        place.UpdateChunk(middle, middle, 3f);
    }

    IEnumerable<int> Front() => place.chunks.Where(static entry => entry.Value.isFront).Select(static entry => entry.Key).Order();
}
