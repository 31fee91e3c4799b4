using System.Collections;
using Trelm.Battle;
using Trelm.Map;
using Trelm.Shell;

namespace Trelm.Tests;

/// <summary>
/// Tests a map that is placed in the world. The map has 32 x 32 nodes and begins at node (100, 40) of the world. Its only village consists
/// of the map's node (6, 7), which is node (106, 47) of the world.
/// </summary>
public sealed class MapPlaceTests : MapFixture
{
    static readonly Int2 firstNode = new(100, 40);
    readonly World2D world = new();
    readonly MapInfo editorMap, mapInfo;
    readonly SectorManagerInstance map;

    public MapPlaceTests()
    {
        World2D.InitHexgonMap(640, 400, 2.5f);
        editorMap = Create("town", 32, 32, 32);
        var nodes = editorMap.mapDataEditor!;
        nodes.SetNode(3, 4, new() { isObstructed = true }, markDirty: true);
        nodes.SetNode(5, 5, new() { terrainType = TerrainType.Forest }, markDirty: true);
        var villages = new AreaCollection
        {
            size = new(32, 32),
            areaIds = new ushort[32 * 32],
            areaTags = [new BitArray(0), new BitArray(32) { [0] = true }],
            areas = [new() { centerX = 6, centerY = 7, totalCount = 1, validCount = 1 }],
            fogBoxes = [new() { id = 3, x = 6, y = 7 }, new() { id = 4, x = 20, y = 7 }],
            fogBuildings = [new() { id = 9, x = 20, y = 7 }],
        };
        villages.areaIds[6 + 7 * 32] = 1;
        nodes.AddComponent(villages);

        mapInfo = Publish(editorMap);
        mapInfo.Init(2.5f, editorMode: false, null);
        map = new(world, mapInfo, 7);
        map.Teleport(firstNode.X, firstNode.Y, new(6000f, 18000f));
        mapInfo.mapData!.LoadSector(0);
        mapInfo.mapData.GetSector(0)!.PrepareAllTiles();
    }

    [Fact]
    public void Nodes_of_the_world_are_converted_to_nodes_of_the_map()
    {
        Assert.Equal(new Vector2(12000f, 36000f), map.worldMin + map.worldMax);
        Assert.True(map.IsInMap(100, 40));
        Assert.False(map.IsInMap(99, 40));
        Assert.True(map.IsInMap(131, 71));
        Assert.False(map.IsInMap(131, 72));

        var centre = map.GetNodePosition(3, 4);
        Assert.Equal(new(3, 4), map.GetNodeCoord(centre.X, centre.Y));
        Assert.Equal(0f, Vector2.Distance(map.HexOrigin, map.GetNodePosition(0, 0)));

        // Node (3, 4) of the map cannot be crossed. Node (3, 4) of the world lies outside of the map.
        Assert.False(map.IsReachable(103, 44));
        Assert.True(map.IsReachable(104, 44));
        Assert.False(map.IsReachable(3, 4));
        Assert.True(map.RemoveForest(105, 45));
        Assert.False(map.RemoveForest(104, 44));
        Assert.True(map.RemoveForest(0, 0));
    }

    [Fact]
    public void Node_is_found_on_its_own_map_whichever_map_is_shown()
    {
        Manager.AddAsset("town", mapInfo);
        var world = new GameObject("world").Add<World2D>();
        var firstMap = world.LoadMap(1, "town", 0, 0, 0)!;
        var secondMap = world.LoadMap(2, "town", 32, 0, 1)!;
        Assert.Equal(firstMap, world.mapInst);
        Assert.Equal(firstMap.GetNodePosition(3, 4), world.GetPosition(3, 4));
        Assert.Equal(secondMap.GetNodePosition(3, 4), world.GetPosition(35, 4));
        Assert.False(world.IsReachable(35, 4));
        Assert.True(world.IsReachable(36, 4));
        world.SetCurrentMap(2);
        var position = world.GetPosition(35, 4);
        Assert.Equal(new(35, 4), world.GetNodeCoord(position.X, position.Y));
    }

    [Fact]
    public void Way_of_a_tank_is_narrow_while_the_tank_still_has_to_cross_a_bridge()
    {
        var world = new GameObject("world").Add<World2D>();
        var nodes = world.LoadMapInfo(Publish(editorMap)).mapData;
        nodes.LoadSector(0);
        nodes.GetSector(0)!.PrepareAllTiles();
        MapMgr.Instance.CreateMapArea();

        // Paths cross an obstructed node only on a bridge, so every obstructed node on a path counts as a bridge.
        var west = world.GetNodeIndex(2, 4);
        var bridge = world.GetNodeIndex(3, 4);
        var east = world.GetNodeIndex(4, 4);
        Assert.True(IsWayNarrow(tank: bridge, troop: bridge, target: east));
        Assert.True(IsWayNarrow(tank: west, troop: east, target: east));        // The tank has fallen behind its troop.
        Assert.True(IsWayNarrow(tank: east, troop: east, target: bridge));
        Assert.False(IsWayNarrow(tank: east, troop: east, target: east));

        static bool IsWayNarrow(uint tank, uint troop, uint target)
        {
            var instance = new InstancedTank
            {
                m_position = AreaUtil.CalcAreaPos(tank),
                Troop = new() { _pos = AreaUtil.CalcAreaPos(troop) },
                _moveTargetAreaId = [target],
            };
            instance.LookForBridges();
            return instance.isPathOverBridge;
        }
    }

    [Fact]
    public void Villages_and_fog_objects_are_found_by_nodes_and_positions_of_the_world()
    {
        Assert.Equal(0, map.GetAreaIdx(106, 47));
        Assert.Equal(-1, map.GetAreaIdx(107, 47));
        Assert.Equal(new(106, 47), map.GetAreaCenterCoord(106, 47));
        Assert.Equal(106u + 47u * 640u, map.GetAreaCenterIndex(106, 47));
        Assert.Equal(0u, map.GetAreaCenterIndex(0, 0));

        // The village has only the tag with index 1. There is no tag with index 2, and no village with index 1.
        Assert.False(map.IsWithinAreaTag(0, 0));
        Assert.True(map.IsWithinAreaTag(0, 1));
        Assert.False(map.IsWithinAreaTag(0, 2));
        Assert.False(map.IsWithinAreaTag(1, 1));

        List<AreaFogPoint> found = [new()];
        map.GetFogBoxes(found, map.GetNodePosition(0, 0), map.GetNodePosition(6, 7));
        Assert.Equal(3, Assert.Single(found).id);
        map.GetFogBuildings(found, map.worldMin, map.worldMax);
        Assert.Equal(9, Assert.Single(found).id);
        map.GetFogBuildings(found, map.worldMin, map.GetNodePosition(12, 12));
        Assert.Empty(found);
    }

    [Fact]
    public void Scripts_count_villages_from_one()
    {
        new GameObject("world").Add<World2D>().LoadMapInfo(Publish(editorMap)).mapData.LoadSector(0);
        MapMgr.Instance.CreateMapArea();
        LuaAssistantAreaUtil.ExpandVillageUnion(0, 5, 1, isBase: true, animating: true);
        Assert.False(LuaAssistantAreaUtil.IsConnectedToUnion(0, 5, 0));
        Assert.True(LuaAssistantAreaUtil.IsConnectedToUnion(0, 5, 1));
        Assert.False(LuaAssistantAreaUtil.IsConnectedToUnion(0, 5, 2));
        Assert.Equal(new(0f, 1f), LuaAssistantAreaUtil.GetCityVillageId(6, 7));
        Assert.Equal(new Int2(6, 7), LuaAssistantAreaUtil.GetAreaFromIdx(0, 0));
        LuaAssistantAreaUtil.InitUnion(0, 6, [1], []);
        Assert.True(LuaAssistantAreaUtil.IsConnectedToUnion(0, 6, 1));
    }

    [Fact]
    public void Map_asset_counts_its_instances_in_the_world()
    {
        Assert.Equal(2, mapInfo.refCount);
        new SectorManagerInstance(world, mapInfo, 8).Dispose();
        map.Dispose();
        Assert.Equal(1, mapInfo.refCount);
    }

    [Fact]
    public void Chunks_are_kept_up_to_two_chunks_around_the_view()
    {
        // The map has 4 x 4 chunks, which are numbered row by row.
        Assert.Equal(new(4, 4), map.chunksPerMap);
        Assert.Equal(new(-1, -1), map.GetChunkCoord(5900f, 17900f, clamped: false));
        Assert.Equal(Int2.Zero, map.GetChunkCoord(0f, 0f, clamped: true));
        ShowChunk(0, 0);
        Assert.Equal([0], ActiveChunks());
        ShowChunk(2, 2);
        Assert.Equal([0, 10], ActiveChunks());
        ShowChunk(3, 3);
        Assert.Equal([10, 15], ActiveChunks());
        map.UpdateChunk(map.worldMin - new Vector2(500f), map.worldMax + new Vector2(500f), 3f);
        Assert.Equal(16, ActiveChunks().Count());
        map.CleanForegrounds();
        Assert.Empty(map.chunks);

        // A strongly curved world shows one more column.
        world.curvedOffset = 20f;
        ShowChunk(3, 0);
        Assert.Equal([2, 3], ActiveChunks());
    }

    [Fact]
    public void Animations_end_when_their_territory_is_removed()
    {
        var villages = map.collectionInst!;
        map.UpdateArea([], default, default);
        villages.ExpandUnion(1, 0, isBase: true, animating: true);
        var animation = Assert.Single(villages.GetUnion(1, createIfNotExist: false)!.unionAnims);
        Assert.NotNull(animation.gradientRT);
        villages.ClearUnions();
        Assert.Null(animation.gradientRT);
    }

    [Fact]
    public void Changes_of_a_territory_are_animated_only_while_the_map_is_shown()
    {
        world.unionBorderThreshold = new(new CurveKey(0f, 0f), new CurveKey(9f, 1f));
        var villages = map.collectionInst!;
        villages.ExpandUnion(1, 0, isBase: true, animating: true);
        var animations = villages.GetUnion(1, createIfNotExist: false)!.unionAnims;
        Assert.Empty(animations);
        map.UpdateArea([], default, default);
        villages.CollapseUnion(1, 0, animating: true);
        Assert.Single(animations);

        // The map is not shown for two frames, which ends its animations.
        GameLoop.Step();
        GameLoop.Step();
        map.UpdateArea([], default, default);
        Assert.Empty(animations);
    }

    [Fact]
    public void Chunks_are_shown_early_in_the_direction_in_which_the_view_moves()
    {
        // The view is a point close to the edge between two chunks.
        MoveView(column: 1, xOffset: -8f);
        Assert.Equal([0], ActiveChunks());
        MoveView(column: 1, xOffset: -5f);
        Assert.Equal([0, 1], ActiveChunks());
        MoveView(column: 3, xOffset: 8f);
        Assert.Equal([1, 3], ActiveChunks());
        MoveView(column: 3, xOffset: 5f);
        Assert.Equal([1, 2, 3], ActiveChunks());

        void MoveView(int column, float xOffset)
        {
            var position = map.GetChunkPosition(column, 0, pivotToCenter: false) + new Vector2(xOffset, 5f);
            map.Update(position, position, 0f, forceClearTile: false);
        }
    }

    void ShowChunk(int x, int y)
    {
        var centre = map.GetChunkPosition(x, y, pivotToCenter: true);
        map.UpdateChunk(centre, centre, 3f);
    }

    IEnumerable<int> ActiveChunks() => map.chunks.Where(static entry => entry.Value.isFront).Select(static entry => entry.Key).Order();
}
