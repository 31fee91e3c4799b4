using System.Collections;
using Trelm.Battle;
using Trelm.Map;
using Trelm.Shell;

namespace Trelm.Tests;

/// <summary>
/// Tests a map that is placed in the world. The map has 32 x 32 nodes and begins at node (100, 40) of the world. Its only village consists
/// of the map's node (6, 7), which is node (106, 47) of the world. The map's node (3, 4) is obstructed, and node (5, 5) has a forest.
/// </summary>
public sealed class MapPlaceTests : MapFixture
{
    /// <summary>Width and height of the map in nodes.</summary>
    const int Size = 32;

    /// <summary>Number of columns in the grid of the world.</summary>
    const uint WorldWidth = 640;

    /// <summary>Id of a box that stands in the village. Boxes and buildings can be hidden in the fog of war.</summary>
    const int VillageBox = 3;

    /// <summary>Ids of a box and a building on the map's node (20, 7), which are hidden in the fog of war.</summary>
    const int EasternBox = 4, EasternBuilding = 9;

    static readonly Int2 firstNode = new(100, 40);

    /// <summary>Position of the map's centre in the world.</summary>
    static readonly Vector2 mapCentre = new(6000f, 18000f);

    readonly World2D world = new();
    readonly MapInfo editorMap, mapInfo;
    readonly SectorManagerInstance map;

    /// <summary>Creates the map with its village, and places it in the world.</summary>
    public MapPlaceTests()
    {
        World2D.InitHexgonMap((int)WorldWidth, height: 400, gridInnerRadius: 2.5f);
        editorMap = Create("town", Size, Size, tile: Size);
        var nodes = editorMap.mapDataEditor!;
        nodes.SetNode(3, 4, new() { isObstructed = true }, markDirty: true);
        nodes.SetNode(5, 5, new() { terrainType = TerrainType.Forest }, markDirty: true);

        // A tag has one bit for each village. No village has the first tag, and village 0 has the second one.
        var villages = new AreaCollection
        {
            size = new(Size, Size),
            areaIds = new ushort[Size * Size],
            areaTags = [new BitArray(0), new BitArray(32) { [0] = true }],
            areas = [new() { centerX = 6, centerY = 7, totalCount = 1, validCount = 1 }],
            fogBoxes = [new() { id = VillageBox, x = 6, y = 7 }, new() { id = EasternBox, x = 20, y = 7 }],
            fogBuildings = [new() { id = EasternBuilding, x = 20, y = 7 }],
        };

        // In this list, 0 stands for no village, and 1 for the village with the index 0.
        villages.areaIds[6 + 7 * Size] = 1;
        nodes.AddComponent(villages);

        // Export the map, load it as the game does, and place it in the world.
        mapInfo = Publish(editorMap);
        mapInfo.Init(innerRadius: 2.5f, editorMode: false, world: null);
        map = new(world, mapInfo, cid: 7);
        map.Teleport(firstNode.X, firstNode.Y, mapCentre);
        mapInfo.mapData!.LoadSector(0);
        mapInfo.mapData.GetSector(0)!.PrepareAllTiles();
    }

    [Fact]
    public void Nodes_of_the_world_are_converted_to_nodes_of_the_map()
    {
        Assert.Equal(mapCentre, (map.worldMin + map.worldMax) / 2f);

        // The map covers the nodes from (100, 40) to (131, 71) of the world.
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

        // RemoveForest() hides the forest of a node, and returns false if there is none. Node (5, 5) of the map has a forest, and
        // node (4, 4) has none.
        Assert.True(map.RemoveForest(105, 45));
        Assert.False(map.RemoveForest(104, 44));

        // This node lies outside of the map. Nothing is known about it, so it may have a forest, and the result is true.
        Assert.True(map.RemoveForest(0, 0));
    }

    [Fact]
    public void Node_is_found_on_its_own_map_whichever_map_is_shown()
    {
        // Load the same map twice. The load types 0 and 1 place the maps 12000 units apart. The map that is loaded first is shown.
        Manager.AddAsset("town", mapInfo);
        var world = new GameObject("world").Add<World2D>();
        var firstMap = world.LoadMap(id: 1, "town", pivotX: 0, pivotY: 0, loadType: 0)!;
        var secondMap = world.LoadMap(id: 2, "town", pivotX: Size, pivotY: 0, loadType: 1)!;
        Assert.Equal(firstMap, world.mapInst);

        // In the grid of the world, the second map begins at column Size. So its node (3, 4) is node (Size + 3, 4) of the world.
        Assert.Equal(firstMap.GetNodePosition(3, 4), world.GetPosition(3, 4));
        Assert.Equal(secondMap.GetNodePosition(3, 4), world.GetPosition(Size + 3, 4));

        // Node (3, 4) is obstructed on both maps.
        Assert.False(world.IsReachable(Size + 3, 4));
        Assert.True(world.IsReachable(Size + 4, 4));

        // Positions on the map that is shown can be converted back to nodes.
        world.SetCurrentMap(2);
        var position = world.GetPosition(Size + 3, 4);
        Assert.Equal(new(Size + 3, 4), world.GetNodeCoord(position.X, position.Y));
    }

    [Fact]
    public void Path_of_a_tank_leads_over_a_bridge_until_the_tank_has_crossed_it()
    {
        var world = new GameObject("world").Add<World2D>();
        var nodes = world.LoadMapInfo(Publish(editorMap)).mapData;
        nodes.LoadSector(0);
        nodes.GetSector(0)!.PrepareAllTiles();
        MapMgr.Instance.CreateMapArea();

        // The map's node (3, 4) is obstructed. Paths cross such a node only on a bridge, so every obstructed node on a path counts as a
        // bridge.
        var west = world.GetNodeIndex(2, 4);
        var bridge = world.GetNodeIndex(3, 4);
        var east = world.GetNodeIndex(4, 4);
        Assert.True(IsPathOverBridge(tankNode: bridge, troopNode: bridge, targetNode: east));
        Assert.True(IsPathOverBridge(tankNode: west, troopNode: east, targetNode: east));       // The tank has fallen behind its troop.
        Assert.True(IsPathOverBridge(tankNode: east, troopNode: east, targetNode: bridge));
        Assert.False(IsPathOverBridge(tankNode: east, troopNode: east, targetNode: east));

        static bool IsPathOverBridge(uint tankNode, uint troopNode, uint targetNode)
        {
            // Place the tank and its troop on their nodes, with a path to the target, and let the tank check this path.
            var tank = new InstancedTank
            {
                m_position = AreaUtil.CalcAreaPos(tankNode),
                Troop = new() { _pos = AreaUtil.CalcAreaPos(troopNode) },
                _moveTargetAreaId = [targetNode],
            };
            tank.LookForBridges();
            return tank.isPathOverBridge;
        }
    }

    [Fact]
    public void Villages_and_fog_objects_are_found_by_nodes_and_positions_of_the_world()
    {
        // The only village has the index 0. It consists of node (106, 47), which is the map's node (6, 7).
        Assert.Equal(0, map.GetAreaIdx(106, 47));
        Assert.Equal(-1, map.GetAreaIdx(107, 47));
        Assert.Equal(new(106, 47), map.GetAreaCenterCoord(106, 47));
        Assert.Equal(106u + 47u * WorldWidth, map.GetAreaCenterIndex(106, 47));
        Assert.Equal(0u, map.GetAreaCenterIndex(0, 0));     // There is no village at this node.

        // The village has only the tag with index 1. There is no tag with index 2, and no village with index 1.
        Assert.False(map.IsWithinAreaTag(areaID: 0, areaTagID: 0));
        Assert.True(map.IsWithinAreaTag(areaID: 0, areaTagID: 1));
        Assert.False(map.IsWithinAreaTag(areaID: 0, areaTagID: 2));
        Assert.False(map.IsWithinAreaTag(areaID: 1, areaTagID: 1));

        // Each query replaces the contents of the list. The corners of the area are included: the first query ends at the village, node
        // (6, 7), and finds its box. The eastern building lies on node (20, 7), which the last query does not reach.
        List<AreaFogPoint> found = [new()];
        map.GetFogBoxes(found, map.GetNodePosition(0, 0), map.GetNodePosition(6, 7));
        Assert.Equal(VillageBox, Assert.Single(found).id);
        map.GetFogBuildings(found, map.worldMin, map.worldMax);
        Assert.Equal(EasternBuilding, Assert.Single(found).id);
        map.GetFogBuildings(found, map.worldMin, map.GetNodePosition(12, 12));
        Assert.Empty(found);
    }

    [Fact]
    public void Scripts_count_villages_from_one()
    {
        new GameObject("world").Add<World2D>().LoadMapInfo(Publish(editorMap)).mapData.LoadSector(0);
        MapMgr.Instance.CreateMapArea();

        const int Player = 5, NextPlayer = 6;

        // The player gets the only village, which consists of node (6, 7) and has the id 1 for the scripts. All villages of a player form a
        // union, which has the id of the player.
        LuaAssistantAreaUtil.ExpandVillageUnion(cityId: 0, playerId: Player, villageId: 1, isBase: true, animating: true);
        Assert.False(LuaAssistantAreaUtil.IsConnectedToUnion(cityId: 0, unionId: Player, villageId: 0));
        Assert.True(LuaAssistantAreaUtil.IsConnectedToUnion(cityId: 0, unionId: Player, villageId: 1));
        Assert.False(LuaAssistantAreaUtil.IsConnectedToUnion(cityId: 0, unionId: Player, villageId: 2));

        // Node (6, 7) belongs to the map with the id 0, and there to the village with the id 1.
        Assert.Equal(new(0f, 1f), LuaAssistantAreaUtil.GetCityVillageId(6, 7));

        // Only GetAreaFromIdx() counts villages from 0. It returns the central node of the village.
        Assert.Equal(new Int2(6, 7), LuaAssistantAreaUtil.GetAreaFromIdx(cityId: 0, idx: 0));

        // Now another player gets the village, as a base. The lists contain the ids of the villages.
        LuaAssistantAreaUtil.InitUnion(cityId: 0, unionId: NextPlayer, bases: [1], others: []);
        Assert.True(LuaAssistantAreaUtil.IsConnectedToUnion(cityId: 0, unionId: NextPlayer, villageId: 1));
    }

    [Fact]
    public void Map_asset_counts_its_instances_in_the_world()
    {
        // The asset counts itself and the instance that the constructor of this class has created.
        Assert.Equal(2, mapInfo.refCount);
        new SectorManagerInstance(world, mapInfo, cid: 8).Dispose();
        map.Dispose();
        Assert.Equal(1, mapInfo.refCount);
    }

    [Fact]
    public void Chunks_are_kept_up_to_two_chunks_around_the_view()
    {
        // The map has 4 x 4 chunks. Outside of the map, the coordinates of the chunks continue with (-1, -1). With clamped: true, the
        // result is the nearest chunk of the map instead. This is the first chunk for the origin of the world, which lies far to the lower
        // left of this map.
        Assert.Equal(new(4, 4), map.chunksPerMap);
        Assert.Equal(new(-1, -1), map.GetChunkCoord(map.worldMin.X - 1f, map.worldMin.Y - 1f, clamped: false));
        Assert.Equal(Int2.Zero, map.GetChunkCoord(0f, 0f, clamped: true));

        // The chunks are numbered row by row, so the one in column 2 and row 2 has the number 2 + 2 * 4.
        ShowChunk(0, 0);
        Assert.Equal([0], ActiveChunks());

        // The first chunk is kept while the view is two chunks away, but not when it is three chunks away.
        ShowChunk(2, 2);
        Assert.Equal([0, 2 + 2 * 4], ActiveChunks());
        ShowChunk(3, 3);
        Assert.Equal([2 + 2 * 4, 3 + 3 * 4], ActiveChunks());

        // A view that is larger than the map shows all chunks.
        map.UpdateChunk(map.worldMin - new Vector2(500f), map.worldMax + new Vector2(500f), autoReleaseTime: 3f);
        Assert.Equal(4 * 4, ActiveChunks().Count());
        map.CleanForegrounds();
        Assert.Empty(map.chunks);

        // The camera looks to the left, along the negative x axis. If the ground is strongly curved, more of it is visible in the distance.
        // So one more column of chunks is shown on the left.
        world.curvedOffset = 20f;
        ShowChunk(3, 0);
        Assert.Equal([2, 3], ActiveChunks());
    }

    [Fact]
    public void Animations_end_when_their_territory_is_removed()
    {
        // Changes are only animated while the map is shown. It counts as shown when it is updated, so update it first.
        var villages = map.collectionInst!;
        map.UpdateArea([], viewMin: default, viewMax: default);
        villages.ExpandUnion(unionId: 1, areaIdx: 0, isBase: true, animating: true);
        var animation = Assert.Single(villages.GetUnion(1, createIfNotExist: false)!.unionAnims);

        // The animation has a texture, which must be released with the territory.
        Assert.NotNull(animation.gradientRT);
        villages.ClearUnions();
        Assert.Null(animation.gradientRT);
    }

    [Fact]
    public void Changes_of_a_territory_are_animated_only_while_the_map_is_shown()
    {
        // An animation takes nine seconds. A map counts as shown after it was updated, and this map was not updated yet.
        world.unionBorderThreshold = new(new CurveKey(0f, 0f), new CurveKey(9f, 1f));
        var villages = map.collectionInst!;
        villages.ExpandUnion(unionId: 1, areaIdx: 0, isBase: true, animating: true);
        var animations = villages.GetUnion(1, createIfNotExist: false)!.unionAnims;
        Assert.Empty(animations);

        // After an update, the map counts as shown, so the next change is animated.
        map.UpdateArea([], viewMin: default, viewMax: default);
        villages.CollapseUnion(unionId: 1, areaIdx: 0, animating: true);
        Assert.Single(animations);

        // The map is not shown for two frames, which ends its animations.
        GameLoop.Step();
        GameLoop.Step();
        map.UpdateArea([], viewMin: default, viewMax: default);
        Assert.Empty(animations);
    }

    [Fact]
    public void Chunks_are_shown_early_in_the_direction_in_which_the_view_moves()
    {
        // The view is a point in chunk 0. Once it moves to the right by 3 units per frame, it will soon be in chunk 1, so this chunk is
        // already shown.
        MoveView(column: 1, xOffset: -8f);
        Assert.Equal([0], ActiveChunks());
        MoveView(column: 1, xOffset: -5f);
        Assert.Equal([0, 1], ActiveChunks());

        // The view jumps to chunk 3, which is the last one in its row. Chunk 2 has never been in view. Chunk 1 was shown before, and is
        // kept because it is only two chunks away. Then the view moves to the left, towards chunk 2.
        MoveView(column: 3, xOffset: 8f);
        Assert.Equal([1, 3], ActiveChunks());
        MoveView(column: 3, xOffset: 5f);
        Assert.Equal([1, 2, 3], ActiveChunks());

        // Moves the view to a position near the left edge of a chunk in the first row. A negative offset leads to the chunk before.
        void MoveView(int column, float xOffset)
        {
            var position = map.GetChunkPosition(column, 0, pivotToCenter: false) + new Vector2(xOffset, 5f);
            map.Update(position, position, elapsed: 0f, forceClearTile: false);
        }
    }

    /// <summary>Moves the view to the centre of a chunk.</summary>
    void ShowChunk(int x, int y)
    {
        var centre = map.GetChunkPosition(x, y, pivotToCenter: true);
        map.UpdateChunk(centre, centre, autoReleaseTime: 3f);
    }

    /// <summary>Returns the numbers of the chunks that are shown or kept.</summary>
    IEnumerable<int> ActiveChunks() => map.chunks.Where(static entry => entry.Value.isFront).Select(static entry => entry.Key).Order();
}
