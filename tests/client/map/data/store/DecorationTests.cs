using System.Runtime.CompilerServices;
using Trelm.Battle;
using Trelm.Content;
using Trelm.Map;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests objects on the map: finding those in view, and showing decorations such as trees while the camera moves.</summary>
public sealed class DecorationTests : MapFixture
{
    /// <summary>Number of trees on the map that <see cref="CreateIsle"/> creates by default. They fill a row of the first chunk.</summary>
    const int TreeCount = 8;

    /// <summary>Id of the kind of decoration that has the template "tree".</summary>
    const int TreeId = 5;

    /// <summary>Id of the second decoration that stands next to each tree in some tests.</summary>
    const int SecondId = 6;

    [Fact]
    public void Tiled_quadtree_finds_objects_that_touch_the_view()
    {
        var tree = new TiledQuadTreeT<string>();
        tree.Init<AABBIntersect>(worldOrigin: new(-100f), worldSize: new(200f), tileSize: new(50f), minSize: 5f);
        tree.AddObject("near", new(3f, 3f), radius: 2f);
        var edgeElement = tree.AddObject("edge", new(50f, 50f), radius: 4f);
        tree.AddObject("far", new(-90f, -90f), radius: 20f);

        // The tree covers the area from -100 to 100, in tiles of 50 units. Objects outside of this area are not added, and neither are
        // objects that are wider than a tile.
        Assert.Null(tree.AddObject("outside", new(101f, 0f), radius: 1f));
        Assert.Null(tree.AddObject("wider than a tile", Vector2.Zero, radius: 26f));

        // The object "edge" begins at (46, 46). Objects are listed tile by tile, from the lowest coordinates on.
        Assert.Equal(["near"], FindInView(new(-10f), new(10f)));
        Assert.Equal(["near", "edge"], FindInView(new(-10f), new(47f)));
        Assert.Equal(["far", "near", "edge"], FindInView(new(-999f), new(999f)));
        tree.RemoveObject(edgeElement!);
        Assert.Equal(["near"], FindInView(new(0f), new(60f)));

        // The centre of this object is in the tile next to the view, but the object extends to x = 53.
        tree.AddObject("extends into the view", new(49f, 3f), radius: 4f);
        Assert.Equal(["extends into the view"], FindInView(new(51f, 0f), new(60f, 6f)));

        IEnumerable<string> FindInView(Vector2 min, Vector2 max)
        {
            tree.UpdateQuadtree(min, max);
            return tree.activeObjs;
        }
    }

    [Fact]
    public void Units_are_activated_in_view_and_deactivated_well_out_of_view()
    {
        // A unit at this distance from the camera is out of view.
        const float FarAway = 80f;
        LoadWorld(CreateIsle());
        var camera = CreateCameraThatLooksDown();
        camera.Far = 200f;
        var zone = camera.Object.Add<ObjectActivationZone>();
        var mapCentre = World2D.Instance!.mapInst!.worldPivot;
        MoveCamera(0f);

        // The camera is 40 units high and sees 30 degrees to each side, so it sees 40 * tan(30 degrees) = 23 units of ground to the north
        // and to the south. The view of the zone is tilted by 5 degrees, so it reaches farther to the south, but less far to the north. A
        // box at a distance of 24 units is only in view in the south.
        Assert.True(zone.TestAABB(new(new(mapCentre.X, 0f, mapCentre.Y - 24f), Vector3.One)));
        Assert.False(zone.TestAABB(new(new(mapCentre.X, 0f, mapCentre.Y + 24f), Vector3.One)));

        // A unit in the centre of the map is activated when it is added, and again when it comes back into view.
        var unit = new Unit(mapCentre);
        var element = zone.AddUnit(unit, mapCentre.X, mapCentre.Y, radius: 1f);
        Step();
        Assert.True(unit.IsActive);
        MoveCamera(FarAway);
        Assert.False(unit.IsActive);
        MoveCamera(0f);
        Assert.Equal(2, unit.ActivationCount);

        // A unit stays active between the inner and the outer view. The camera is 40 units high. The inner view reaches 30 degrees to each
        // side, so it ends after 40 * tan(30 degrees) = 23 units. The outer view reaches 1.5 times as many degrees, so it ends after
        // 40 * tan(45 degrees) = 40 units. The unit is 30 units to the side.
        camera.Aspect = 1f;
        zone.m_outerFOVScale = 1.5f;
        MoveCamera(30f);
        Assert.False(zone.TestAABB(unit.bounds));
        Assert.True(unit.IsActive);

        // Now the unit is 45 units to the side of the camera, and out of view. In a window that is three times as wide, the inner view ends
        // after 3 * 23 = 69 units, so the unit is in view.
        zone.m_outerFOVScale = 1f;
        MoveCamera(45f);
        Assert.False(zone.TestAABB(unit.bounds));
        camera.Aspect = 3f;
        Step();
        Assert.True(zone.TestAABB(unit.bounds), "a wider window shows more");
        camera.ResetAspect();
        MoveCamera(0f);

        // A script and the unit hold the same element, and both use it to remove the unit. No other unit may get this element in between,
        // because the second removal would then remove that unit.
        var scriptElement = zone.AddUnit(unit, mapCentre.X, mapCentre.Y, radius: 1f);       // Returns the existing element.
        zone.RemoveUnit(ref scriptElement);
        var nextUnit = new Unit(mapCentre);
        zone.AddUnit(nextUnit, mapCentre.X, mapCentre.Y, radius: 1f);
        zone.RemoveUnit(ref element);
        Assert.Null(element);

        // The zone no longer deactivates the removed unit, but still deactivates the next one.
        MoveCamera(0f);
        MoveCamera(FarAway);
        Assert.True(unit.IsActive);
        Assert.False(nextUnit.IsActive);

        // Now the unit leaves the map while the script still holds its element. The last unit must get another element. Otherwise, the
        // script would remove the last unit when it removes the first one.
        element = zone.AddUnit(unit, mapCentre.X, mapCentre.Y, radius: 1f);
        scriptElement = element;
        zone.UpdateUnit(ref element, -1000f, mapCentre.Y);
        var lastUnit = new Unit(mapCentre);
        zone.AddUnit(lastUnit, mapCentre.X, mapCentre.Y, radius: 1f);
        zone.RemoveUnit(ref scriptElement);
        MoveCamera(0f);
        MoveCamera(FarAway);
        Assert.False(lastUnit.IsActive);

        // An army that marches into view is activated in the same way. IsUpdatePerformLayer is true while the army is active.
        camera.Object.Add<MainCamMgr>(cameras => cameras.mainCam = camera);
        var army = new BaseUnit(BaseUnit.Army);
        army.SetObjPos(new(mapCentre.X, 0f, mapCentre.Y));
        army.OnCreated();
        MoveCamera(FarAway);
        Assert.False(army.IsUpdatePerformLayer);
        army.SetObjPos(new(mapCentre.X + FarAway, 0f, mapCentre.Y));
        army.Update();
        Step();
        Assert.True(army.IsUpdatePerformLayer);

        // Moves the camera to a position beside the centre of the map, at a height of 40 units.
        void MoveCamera(float x)
        {
            camera.Transform.Position = new(mapCentre.X + x, 40f, mapCentre.Y);
            Step();
        }
    }

    [Fact]
    public void Units_are_activated_and_deactivated_after_a_change_of_the_map()
    {
        LoadWorld(CreateIsle());
        var world = World2D.Instance!;
        var camera = CreateCameraThatLooksDown();
        camera.Far = 200f;
        var zone = camera.Object.Add<ObjectActivationZone>();
        var firstMap = world.mapInst!;

        // The load type 1 places the second map 12000 units to the right of the first one.
        var secondMap = world.LoadMap(id: 1, "isle", pivotX: 0, pivotY: 0, loadType: 1)!;
        var unit = new Unit(firstMap.worldPivot);

        // A new unit is active until the next frame shows that it is out of view.
        MoveCameraTo(secondMap);
        var element = zone.AddUnit(unit, firstMap.worldPivot.X, firstMap.worldPivot.Y, radius: 1f);
        Step();
        Assert.False(unit.IsActive);

        // While the second map is shown, the zone does not watch the first one. Its units are active all the time, because nothing would
        // activate them when they are needed. AddUnit() returns null for a new unit there.
        world.SetCurrentMap(1);
        Step();
        Assert.True(unit.IsActive);
        Assert.Null(zone.AddUnit(new Unit(firstMap.worldPivot), firstMap.worldPivot.X, firstMap.worldPivot.Y, radius: 1f));

        // When the first map is shown again, the camera still looks at the second one. So the unit is deactivated in the first of these
        // frames, and stays inactive in the second one.
        world.SetCurrentMap(0);
        Step();
        Step();
        Assert.False(unit.IsActive);
        MoveCameraTo(firstMap);
        Assert.True(unit.IsActive);
        zone.RemoveUnit(ref element);

        void MoveCameraTo(SectorManagerInstance map)
        {
            camera.Transform.Position = new(map.worldPivot.X, 40f, map.worldPivot.Y);
            Step();
        }
    }

    [Fact]
    public void Trees_of_a_chunk_appear_become_fewer_with_the_height_and_disappear()
    {
        // A chunk shows the decorations of a group of nodes. They appear one frame after they were requested.
        LoadWorld(CreateIsle());
        var world = World2D.Instance!;
        var chunk = ShowChunk();
        Step();
        Assert.Equal(TreeCount, CountDecorations());

        // Scripts can remove the tree on a single node.
        world.RemoveForest(world.GetNodeIndex(0, 0));
        Assert.Equal(TreeCount - 1, CountDecorations());

        // The last level is for the greatest height of the camera, and shows the fewest trees. Its index is foregroundLODLevels.Count,
        // because this list contains the limits between the levels. One tree is already removed, so at least one more has to disappear.
        chunk.UpdateLOD(world.foregroundLODLevels.Count);
        Assert.InRange(CountDecorations(), 0, TreeCount - 2);

        // Hide the chunk with all its trees.
        chunk.Back(force: false);
        Assert.Equal(0, CountDecorations());

        // The removal of the forest is forgotten when the chunk is hidden.
        Assert.False(world.IsForestRemoved(world.GetNodeIndex(0, 0)));
    }

    [Fact]
    public void Trees_between_two_chunks_stay_while_either_chunk_shows_them()
    {
        // The row of trees runs through two chunks, and some trees at their common edge belong to both.
        const int TreesInTwoChunks = 2 * TreeCount;
        LoadWorld(CreateIsle(TreesInTwoChunks));
        ShowChunk();
        Step();
        var countOfFirstChunk = CountDecorations();
        var secondChunk = ShowChunk(column: 1);
        Step();
        Assert.Equal(TreesInTwoChunks, CountDecorations());

        // Hide the second chunk. The trees that the first chunk shows as well have to stay.
        secondChunk.Back(force: false);
        Assert.Equal(countOfFirstChunk, CountDecorations());
    }

    [Fact]
    public void Decorations_without_levels_of_detail_are_visible_from_any_height()
    {
        var map = CreateIsle();
        map.foregroundInfo.GetForegroundObject(TreeId)!.noLOD = true;
        LoadWorld(map);

        // The last level is for the greatest height of the camera. Other trees become fewer there.
        ShowChunk().UpdateLOD(World2D.Instance!.foregroundLODLevels.Count);
        Step();
        Assert.Equal(TreeCount, CountDecorations());
    }

    [Fact]
    public void View_is_complete_only_after_the_templates_were_loaded()
    {
        // Each tree has a second decoration next to it, whose template is loaded in the background. The template is a text and not an
        // object, so the second decorations never appear.
        LoadWorld(CreateIsle(missingTemplate: "assets/a1.txt"));
        ShowChunk();
        Assert.False(World2D.Instance!.CompleteView());
        Assert.Equal(0, CountDecorations());
        RunUntil(World2D.Instance.CompleteView);
        Assert.Equal(TreeCount, CountDecorations());
    }

    [Fact]
    public void View_is_complete_only_after_the_first_map_was_drawn()
    {
        LoadWorld(CreateIsle());
        var world = World2D.Instance!;
        var camera = CreateMainCamera(world);

        // Load the map again. Until it is drawn for the first time, no decoration is requested, so none is waiting either. CompleteView()
        // must be false nevertheless. Otherwise the loop below would end before the trees are visible.
        world.UnloadMap(0);
        var position = world.LoadMap(id: 0, "isle", pivotX: 0, pivotY: 0, loadType: 0)!.GetNodePosition(3, 0);
        camera.Transform.Position = new(position.X, 50f, position.Y);
        Step();
        while (!world.CompleteView()) Step();
        Assert.Equal(TreeCount, CountDecorations());
    }

    [Fact]
    public void Decoration_without_a_template_appears_once_the_template_exists()
    {
        LoadWorld(CreateIsle(missingTemplate: "assets/flowers.prefab"));
        var chunk = ShowChunk();
        Step();
        Assert.Equal(TreeCount, CountDecorations());        // Only the trees are visible.
        Assert.Contains(Errors, error => error.Contains("assets/flowers.prefab"));

        // The decorations are created again when their chunk is shown the next time. There is one with flowers next to each tree.
        Manager.AddAsset("assets/flowers.prefab", new GameObject("flowers"));
        Step();
        Assert.Equal(TreeCount, CountDecorations());
        chunk.Back(force: false);
        ShowChunk();
        Step();
        Assert.Equal(2 * TreeCount, CountDecorations());
    }

    [Theory]
    [InlineData(8)]
    [InlineData(32)]
    public void Curved_world_has_trees_everywhere_while_the_view_moves(int nodesPerChunk)
    {
        // A row of trees runs through the whole map. The camera moves along it from the right to the left.
        const int Width = 160, Row = 10;
        LoadWorld(CreateIsle(Width, Row), nodesPerChunk);
        var world = World2D.Instance!;
        world.curvedOffset = 20f;       // The higher this value, the more the ground bends down in the distance.
        var camera = CreateMainCamera(world);

        var columnsWithoutTree = new List<int>();
        for (var column = Width - 1; column >= 0; column--)
        {
            var position = world.mapInst!.GetNodePosition(column, Row);
            camera.Transform.Position = new(position.X, 50f, position.Y);
            Step();

            // The camera starts in the last column, and the first trees need some frames to appear. So do not check the first ten columns
            // on its way.
            if (column >= Width - 10) continue;
            var hasTree = Scenes.FindAll<LRUPoolMarker>(includeInactive: false)
                .Any(tree => MathF.Abs(tree.Transform.Position.X - position.X) < 1f);
            if (!hasTree) columnsWithoutTree.Add(column);
        }
        Assert.Empty(columnsWithoutTree);

        // The camera has started at the right edge of the map. The last chunk of the first row lies there, and has been released.
        Assert.DoesNotContain(world.mapInst!.chunksPerMap.X - 1, world.mapInst.chunks.Keys);
    }

    [Fact]
    public void Queue_of_decorations_is_kept_when_another_world_is_loaded()
    {
        // The queue contains the decorations that wait to appear. It runs until the game ends, so a new queue for each world would add to
        // the old ones.
        LoadWorld(CreateIsle());
        var queue = ForegroundJobParam.GetCoroutines(visible: true);
        EngineObject.DestroyNow(World2D.Instance!.Object);
        LoadWorld(CreateIsle());
        Assert.Same(queue, ForegroundJobParam.GetCoroutines(visible: true));
    }

    [Fact]
    public void Decorations_and_units_follow_a_map_that_is_moved()
    {
        LoadWorld(CreateIsle());
        var world = World2D.Instance!;
        var camera = CreateMainCamera(world);
        var zone = camera.Object.Add<ObjectActivationZone>();
        var movedUnit = new Unit(default);

        // LoadWorld() has used the load type 0. With the load type 1, the map moves by 12000 units to the right.
        for (var loadType = 0; loadType < 2; loadType++)
        {
            // At first, the camera does not look at the map.
            var map = world.LoadMap(id: 0, "isle", pivotX: 0, pivotY: 0, loadType)!;
            Step();
            Assert.Equal(0, CountDecorations());

            // The first frame with the trees in view requests them, and they appear in the next one.
            var position = map.GetNodePosition(3, 0);
            camera.Transform.Position = new(position.X, 50f, position.Y);
            Step();
            Step();
            Assert.Equal(TreeCount, CountDecorations());
            Assert.All(
                Scenes.FindAll<LRUPoolMarker>(includeInactive: false),
                tree => Assert.InRange(tree.Transform.Position.X, map.worldMin.X, map.worldMax.X));
            Assert.Equal(new(map.HexOrigin, 0f, 0f), ShaderGlobals.GetVector(MapShader.HexOrigin));

            // Units can be added on the map, and a unit that was added before moves to the new position.
            Assert.NotNull(zone.AddUnit(new Unit(position), position.X, position.Y, radius: 1f));
            zone.AddUnit(movedUnit, position.X, position.Y, radius: 1f);
        }

        // The unit is still known to the zone, so it is deactivated out of view.
        camera.Transform.Position = new(-1000f, 50f, -1000f);
        Step();
        Assert.False(movedUnit.IsActive);
    }

    [Fact]
    public void Unloaded_map_can_be_garbage_collected()
    {
        LoadWorld(CreateIsle());
        var firstMap = ShowAndUnloadMap();

        // The world now shows another map, and must not keep anything of the first one.
        World2D.Instance!.LoadMap(id: 1, "isle", pivotX: 0, pivotY: 0, loadType: 1);
        Step();
        GC.Collect();
        Assert.False(firstMap.IsAlive);

        [MethodImpl(MethodImplOptions.NoInlining)]
        static WeakReference ShowAndUnloadMap()
        {
            // Show the map, so that all parts of the world use it. The result must not keep the map in memory, so it is a weak reference.
            // This method must not be inlined, because then local variables of the test could still refer to the map.
            var world = World2D.Instance!;
            var camera = CreateMainCamera(world);
            camera.Transform.Position = new(world.mapInst!.worldPivot.X, 50f, world.mapInst.worldPivot.Y);
            Step();
            Step();
            Assert.NotEmpty(world.mapInst.chunks);
            var map = new WeakReference(world.mapInst.mapData);
            world.UnloadMap(0);
            return map;
        }
    }

    static void Step() => GameLoop.Step(0.1f);

    static Camera CreateCameraThatLooksDown()
    {
        var camera = new GameObject("camera").Add<Camera>();
        camera.Transform.Rotation = Rotation.Euler(90f, 0f, 0f);
        return camera;
    }

    /// <summary>
    /// Creates the camera that shows the map. Also raises the height up to which decorations are visible, so that the camera is below it.
    /// </summary>
    static Camera CreateMainCamera(World2D world)
    {
        world.enableCustomThumbHeight = true;
        var camera = CreateCameraThatLooksDown();
        camera.IsMain = true;
        return camera;
    }

    /// <summary>Requests all decorations of a chunk in the first row of the map. They appear in the next frame.</summary>
    static Chunk2D ShowChunk(int column = 0)
    {
        // Unpack the nodes at the start of the map, because the chunk reads them.
        var map = World2D.Instance!.mapInst!;
        map.mapData.UpdateView(
            map.mapData.MapOrigin, map.mapData.MapOrigin + new Vector2(40f), delatTime: 0f, forceClearTile: false);
        var chunk = new Chunk2D();
        chunk.InitChunk(map, column, 0);
        chunk.InitChunkLOD(World2D.Instance.foregroundLODLevels.Count + 1);
        chunk.UpdateLOD(lv: 0);
        return chunk;
    }

    static int CountDecorations() => Scenes.FindAll<LRUPoolMarker>(includeInactive: false).Count();

    /// <summary>Creates a map with a row of forest, which begins in the first column.</summary>
    /// <param name="missingTemplate">
    /// Path at which there is no template. If it is set, each of these nodes has a second decoration with this path.
    /// </param>
    MapInfo CreateIsle(int treeCount = TreeCount, int row = 0, string? missingTemplate = null)
    {
        Manager.AddAsset("tree", new GameObject("tree"));
        var map = Create("isle", width: Math.Max(32, treeCount), height: 32, tile: 16);

        // The decorations have the same ids in the map editor and in the game.
        map.foregroundInfo.AddForegroundObject(new() { ID = TreeId, assetPath = "tree", radius = 1f });
        map.foregroundIDToRuntimeID[TreeId] = TreeId;
        if (missingTemplate is not null)
        {
            map.foregroundInfo.AddForegroundObject(new() { ID = SecondId, assetPath = missingTemplate, radius = 1f });
            map.foregroundIDToRuntimeID[SecondId] = SecondId;
        }
        for (var x = 0; x < treeCount; x++)
        {
            var node = map.mapDataEditor!.GetNode(x, row);
            if (missingTemplate is not null) node.AddForeground(SecondId, angle: 0, allowDuplicated: false);
            node.AddForeground(TreeId, angle: 0, allowDuplicated: false);
            node.terrainType = TerrainType.Forest;
            map.mapDataEditor.SetNode(x, row, node, markDirty: true);
        }
        return Publish(map);
    }

    /// <summary>Creates the world and shows a map in it.</summary>
    /// <param name="nodesPerChunk">Width and height in nodes of a chunk, whose decorations are shown and hidden together.</param>
    static void LoadWorld(MapInfo map, int nodesPerChunk = 8)
    {
        Manager.AddAsset("isle", map);
        World2D.InitHexgonMap(width: 32, height: 32, gridInnerRadius: 2.5f);
        var world = new GameObject("world").Add<World2D>();
        world.nodesPerChunk = new(nodesPerChunk, nodesPerChunk);
        world.LoadMap(id: 0, "isle", pivotX: 0, pivotY: 0, loadType: 0);
    }

    sealed class Unit(Vector2 position) : ObjectActivationZone.IActivationUnit
    {
        public bool IsActive { get; private set; }
        public int ActivationCount { get; private set; }
        public Bounds bounds => new(new(position.X, 0f, position.Y), Vector3.One);

        public void Activate()
        {
            IsActive = true;
            ActivationCount++;
        }

        public void Deactivate() => IsActive = false;
    }
}
