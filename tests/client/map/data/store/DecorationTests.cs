using System.Runtime.CompilerServices;
using Trelm.Battle;
using Trelm.Content;
using Trelm.Map;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>What stands on the map: finding it, and showing it as the camera moves.</summary>
public sealed class DecorationTests : MapFixture
{
    [Fact]
    public void A_tiled_tree_finds_what_the_view_touches()
    {
        TiledQuadTreeT<string> tree = new();
        tree.Init<AABBIntersect>(new(-100f), new(200f), new(50f), 5f);
        tree.AddObject("near", new(3f, 3f), 2f);
        var edge = tree.AddObject("edge", new(50f, 50f), 4f);
        tree.AddObject("far", new(-90f, -90f), 20f);
        Assert.Null(tree.AddObject("outside", new(101f, 0f), 1f));
        Assert.Null(tree.AddObject("too wide", Vector2.Zero, 26f));

        Assert.Equal(["near"], Seen(new(-10f), new(10f)));
        Assert.Equal(["near", "edge"], Seen(new(-10f), new(47f)));
        Assert.Equal(["far", "near", "edge"], Seen(new(-999f), new(999f)));
        tree.RemoveObject(edge!);
        Assert.Equal(["near"], Seen(new(0f), new(60f)));
        tree.AddObject("reaching over", new(49f, 3f), 4f);
        Assert.Equal(["reaching over"], Seen(new(51f, 0f), new(60f, 6f)));

        IEnumerable<string> Seen(Vector2 min, Vector2 max)
        {
            tree.UpdateQuadtree(min, max);
            return tree.activeObjs;
        }
    }

    [Fact]
    public void Units_wake_in_view_and_sleep_well_out_of_it()
    {
        LoadWorld(Isle());
        var eye = new GameObject("eye");
        var camera = eye.Add<Camera>();
        camera.Far = 200f;
        eye.Transform.Rotation = Rotation.Euler(90f, 0f, 0f);
        var zone = eye.Add<ObjectActivationZone>();
        var middle = World2D.Instance!.mapInst!.worldPivot;
        At(0f);
        // it looks a little further down than the camera
        Assert.Equal([true, false], new[] { -24f, 24f }.Select(z => zone.TestAABB(new(new(middle.X, 0f, middle.Y + z), Vector3.One))));

        Unit unit = new(middle);
        var place = zone.AddUnit(unit, middle.X, middle.Y, 1f);
        Step();
        Assert.True(unit.IsAwake);
        At(80f);
        Assert.False(unit.IsAwake);
        At(0f);
        Assert.Equal(2, unit.Wakes);
        (camera.Aspect, zone.m_outerFOVScale) = (1f, 1.5f);
        At(30f);
        Assert.Equal((false, true), (zone.TestAABB(unit.bounds), unit.IsAwake));
        zone.m_outerFOVScale = 1f;
        At(45f);
        Assert.False(zone.TestAABB(unit.bounds));
        camera.Aspect = 3f;
        Step();
        Assert.True(zone.TestAABB(unit.bounds), "a window that was widened shows more");
        camera.ResetAspect();
        At(0f);
        // a script adds it once more and gives it up, and then the unit does
        var again = zone.AddUnit(unit, middle.X, middle.Y, 1f);
        zone.RemoveUnit(ref again);
        Unit next = new(middle);
        zone.AddUnit(next, middle.X, middle.Y, 1f);
        zone.RemoveUnit(ref place);
        Assert.Null(place);
        At(0f);
        At(80f);
        Assert.Equal((true, false), (unit.IsAwake, next.IsAwake));

        // it leaves the map, and then the script gives it up
        place = zone.AddUnit(unit, middle.X, middle.Y, 1f);
        again = place;
        zone.UpdateUnit(ref place, -1000f, middle.Y);
        Unit last = new(middle);
        zone.AddUnit(last, middle.X, middle.Y, 1f);
        zone.RemoveUnit(ref again);
        At(0f);
        At(80f);
        Assert.False(last.IsAwake);

        // an army that marches into view is one of them
        eye.Add<MainCamMgr>(cameras => cameras.mainCam = camera);
        BaseUnit army = new(BaseUnit.Army);
        army.SetObjPos(new(middle.X, 0f, middle.Y));
        army.OnCreated();
        At(60f);
        Assert.False(army.IsUpdatePerformLayer);
        army.SetObjPos(new(middle.X + 60f, 0f, middle.Y));
        army.Update();
        Step();
        Assert.True(army.IsUpdatePerformLayer);

        void At(float x)
        {
            eye.Transform.Position = new(middle.X + x, 40f, middle.Y);
            Step();
        }
    }

    [Fact]
    public void Units_are_known_on_every_map()
    {
        LoadWorld(Isle());
        var world = World2D.Instance!;
        var eye = new GameObject("eye");
        eye.Add<Camera>().Far = 200f;
        eye.Transform.Rotation = Rotation.Euler(90f, 0f, 0f);
        var zone = eye.Add<ObjectActivationZone>();
        var home = world.mapInst!;
        var away = world.LoadMap(1, "isle", 0, 0, 1)!;
        Unit resting = new(home.worldPivot);
        At(away);
        // it has just appeared, and nobody sees it
        var place = zone.AddUnit(resting, home.worldPivot.X, home.worldPivot.Y, 1f);
        Step();
        Assert.False(resting.IsAwake);

        world.SetCurrentMap(1);
        Step();
        Assert.True(resting.IsAwake);       // here nobody would wake it
        Assert.Null(zone.AddUnit(new Unit(home.worldPivot), home.worldPivot.X, home.worldPivot.Y, 1f));
        world.SetCurrentMap(0);
        Step();
        Step();
        Assert.False(resting.IsAwake);
        At(home);
        Assert.True(resting.IsAwake);
        zone.RemoveUnit(ref place);

        void At(SectorManagerInstance map)
        {
            eye.Transform.Position = new(map.worldPivot.X, 40f, map.worldPivot.Y);
            Step();
        }
    }

    [Fact]
    public void Trees_come_with_their_chunk_thin_out_and_go()
    {
        LoadWorld(Isle());
        var world = World2D.Instance!;
        var chunk = ShowCorner();
        Step();
        Assert.Equal(8, Standing());

        // one of them has been felled meanwhile
        world.RemoveForest(world.GetNodeIndex(0, 0));
        Assert.Equal(7, Standing());

        chunk.UpdateLOD(world.foregroundLODLevels.Count);
        Assert.InRange(Standing(), 0, 6);
        chunk.Back(force: false);
        Assert.Equal(0, Standing());
        Assert.False(world.IsForestRemoved(world.GetNodeIndex(0, 0)));
    }

    [Fact]
    public void Trees_between_two_chunks_stay_while_either_shows_them()
    {
        LoadWorld(Isle(trees: 16));
        ShowCorner();
        Step();
        var alone = Standing();
        var next = ShowCorner(column: 1);
        Step();
        Assert.Equal(16, Standing());
        next.Back(force: false);
        Assert.Equal(alone, Standing());
    }

    [Fact]
    public void What_stands_out_is_seen_from_any_height()
    {
        var map = Isle();
        map.foregroundInfo.GetForegroundObject(5)!.noLOD = true;
        LoadWorld(map);
        ShowCorner().UpdateLOD(World2D.Instance!.foregroundLODLevels.Count);
        Step();
        Assert.Equal(8, Standing());
    }

    [Fact]
    public void Nobody_waits_for_a_template_that_is_on_its_way()
    {
        LoadWorld(Isle(missing: "assets/a1.txt"));
        ShowCorner();
        Assert.False(World2D.Instance!.CompleteView());
        Assert.Equal(0, Standing());
        RunUntil(World2D.Instance.CompleteView);
        Assert.Equal(8, Standing());
    }

    [Fact]
    public void A_loading_screen_waits_until_the_first_map_is_seen()
    {
        LoadWorld(Isle());
        var world = World2D.Instance!;
        var eye = LookDown(world);
        world.UnloadMap(0);
        var place = world.LoadMap(0, "isle", 0, 0, 0)!.GetNodePosition(3, 0);
        eye.Transform.Position = new(place.X, 50f, place.Y);
        Step();
        while (!world.CompleteView()) Step();
        Assert.Equal(8, Standing());
    }

    [Fact]
    public void A_decoration_without_a_template_is_left_out_until_there_is_one()
    {
        LoadWorld(Isle(missing: "assets/flowers.prefab"));
        var chunk = ShowCorner();
        Step();
        Assert.Equal(8, Standing());
        Assert.Contains(Errors, error => error.Contains("assets/flowers.prefab"));

        Manager.AddAsset("assets/flowers.prefab", new GameObject("flowers"));
        Step();
        Assert.Equal(8, Standing());
        chunk.Back(force: false);
        ShowCorner();
        Step();
        Assert.Equal(16, Standing());
    }

    [Theory]
    [InlineData(8)]
    [InlineData(32)]
    public void A_bent_world_has_trees_wherever_the_view_goes(int nodesPerChunk)
    {
        const int width = 160, row = 10;
        LoadWorld(Isle(width, row), nodesPerChunk);
        var world = World2D.Instance!;
        (world.curvedOffset, world.enableCustomThumbHeight) = (20f, true);
        var eye = new GameObject("eye").Add<Camera>();
        (eye.IsMain, eye.Transform.Rotation) = (true, Rotation.Euler(90f, 0f, 0f));
        List<int> bare = [];
        for (var column = width - 1; column >= 0; column--)
        {
            var place = world.mapInst!.GetNodePosition(column, row);
            eye.Transform.Position = new(place.X, 50f, place.Y);
            Step();
            if (column < width - 10 && !Scenes.FindAll<LRUPoolMarker>(includeInactive: false).Any(tree => MathF.Abs(tree.Transform.Position.X - place.X) < 1f)) bare.Add(column);
        }
        Assert.Empty(bare);
        // what lies far behind has gone
        Assert.DoesNotContain(world.mapInst!.chunksPerMap.X - 1, world.mapInst.chunks.Keys);
    }

    [Fact]
    public void One_list_of_wishes_serves_all_visits_to_the_map()
    {
        LoadWorld(Isle());
        var wishes = ForegroundJobParam.GetCoroutines(visible: true);
        EngineObject.DestroyNow(World2D.Instance!.Object);
        LoadWorld(Isle());
        Assert.Same(wishes, ForegroundJobParam.GetCoroutines(visible: true));
    }

    [Fact]
    public void A_map_that_is_placed_anew_takes_along_what_stands_on_it()
    {
        LoadWorld(Isle());
        var world = World2D.Instance!;
        var eye = LookDown(world);
        var zone = eye.Object.Add<ObjectActivationZone>();
        Unit traveller = new(default);
        for (var kind = 0; kind < 2; kind++)
        {
            var map = world.LoadMap(0, "isle", 0, 0, kind)!;
            Step();
            Assert.Equal(0, Standing());
            var place = map.GetNodePosition(3, 0);
            eye.Transform.Position = new(place.X, 50f, place.Y);
            Step();
            Step();
            Assert.Equal(8, Standing());
            Assert.All(Scenes.FindAll<LRUPoolMarker>(includeInactive: false), tree => Assert.InRange(tree.Transform.Position.X, map.worldMin.X, map.worldMax.X));
            Assert.Equal(new(map.HexOrigin, 0f, 0f), ShaderGlobals.GetVector(MapShader.HexOrigin));
            Assert.NotNull(zone.AddUnit(new Unit(place), place.X, place.Y, 1f));
            zone.AddUnit(traveller, place.X, place.Y, 1f);
        }
        eye.Transform.Position = new(-1000f, 50f, -1000f);
        Step();
        Assert.False(traveller.IsAwake);
    }

    [Fact]
    public void A_map_that_was_unloaded_leaves_the_memory()
    {
        LoadWorld(Isle());
        var before = Visit();
        World2D.Instance!.LoadMap(1, "isle", 0, 0, 1);
        Step();
        GC.Collect();
        Assert.False(before.IsAlive);

        // in a frame of its own, which keeps nothing
        [MethodImpl(MethodImplOptions.NoInlining)]
        static WeakReference Visit()
        {
            var world = World2D.Instance!;
            world.enableCustomThumbHeight = true;
            var eye = new GameObject("eye").Add<Camera>();
            (eye.IsMain, eye.Transform.Rotation) = (true, Rotation.Euler(90f, 0f, 0f));
            eye.Transform.Position = new(world.mapInst!.worldPivot.X, 50f, world.mapInst.worldPivot.Y);
            Step();
            Step();
            Assert.NotEmpty(world.mapInst.chunks);
            WeakReference map = new(world.mapInst.mapData);
            world.UnloadMap(0);
            return map;
        }
    }

    static void Step() => GameLoop.Step(0.1f);

    /// <summary>The player's eye, which will be near enough to see decorations.</summary>
    static Camera LookDown(World2D world)
    {
        world.enableCustomThumbHeight = true;
        var eye = new GameObject("eye").Add<Camera>();
        (eye.IsMain, eye.Transform.Rotation) = (true, Rotation.Euler(90f, 0f, 0f));
        return eye;
    }

    /// <summary>A chunk with all decorations, which come in the next frame.</summary>
    static Chunk2D ShowCorner(int column = 0)
    {
        var map = World2D.Instance!.mapInst!;
        map.mapData.UpdateView(map.mapData.MapOrigin, map.mapData.MapOrigin + new Vector2(40f), 0f, false);
        Chunk2D chunk = new();
        chunk.InitChunk(map, column, 0);
        chunk.InitChunkLOD(World2D.Instance.foregroundLODLevels.Count + 1);
        chunk.UpdateLOD(0);
        return chunk;
    }

    static int Standing() => Scenes.FindAll<LRUPoolMarker>(includeInactive: false).Count();

    /// <summary>A map with a row of forest.</summary>
    /// <param name="missing">A template of further decorations there.</param>
    MapInfo Isle(int trees = 8, int row = 0, string? missing = null)
    {
        Manager.AddAsset("tree", new GameObject("tree"));
        var map = Create("isle", Math.Max(32, trees), 32, 16);
        map.foregroundInfo.AddForegroundObject(new() { ID = 5, assetPath = "tree", radius = 1f });
        map.foregroundIDToRuntimeID[5] = 5;
        if (missing is not null)
        {
            map.foregroundInfo.AddForegroundObject(new() { ID = 6, assetPath = missing, radius = 1f });
            map.foregroundIDToRuntimeID[6] = 6;
        }
        for (var x = 0; x < trees; x++)
        {
            var node = map.mapDataEditor!.GetNode(x, row);
            if (missing is not null) node.AddForeground(6, 0, allowDuplicated: false);
            node.AddForeground(5, 0, allowDuplicated: false);
            node.terrainType = TerrainType.Forest;
            map.mapDataEditor.SetNode(x, row, node, markDirty: true);
        }
        return Publish(map);
    }

    static void LoadWorld(MapInfo map, int nodesPerChunk = 8)
    {
        Manager.AddAsset("isle", map);
        World2D.InitHexgonMap(32, 32, 2.5f);
        var world = new GameObject("world").Add<World2D>();
        world.nodesPerChunk = new(nodesPerChunk, nodesPerChunk);
        world.LoadMap(0, "isle", 0, 0, 0);
    }

    sealed class Unit(Vector2 place) : ObjectActivationZone.IActivationUnit
    {
        public bool IsAwake { get; private set; }
        public int Wakes { get; private set; }
        public Bounds bounds => new(new(place.X, 0f, place.Y), Vector3.One);

        public void Activate() => (IsAwake, Wakes) = (true, Wakes + 1);
        public void Deactivate() => IsAwake = false;
    }
}
