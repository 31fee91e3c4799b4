using Trelm.Content;
using Trelm.Map;

namespace Trelm.Tests;

public sealed class MountainTests : MapFixture
{
    /// <summary>More than come within two frames.</summary>
    const int Mountains = 24;

    readonly Transform eye = new GameObject("eye").Transform;
    readonly World2D world;
    Vector2 mountain;

    public MountainTests()
    {
        Manager.AddAsset("mountain", new GameObject("mountain"));
        var map = Create("isle", 120, 30, 30);
        map.foregroundInfo.AddForegroundObject(new() { ID = 5, assetPath = "mountain", radius = 18f });
        (map.foregroundIDToRuntimeID[9], map.foregroundIDToRuntimeID[8]) = (5, 4);
        var node = new MapNodeEditor { terrainType = TerrainType.Mountain | TerrainType.Forest, isForegroundLarge = true };
        node.AddForeground(9, 1, allowDuplicated: false);
        // a small thing beside it, which the game doesn't know any more
        node.AddForeground(8, 0, allowDuplicated: false);
        for (var i = 0; i < Mountains; i++) map.mapDataEditor!.SetNode(40 + i % 4, 12 + i / 4, node, markDirty: true);
        Manager.AddAsset("isle", Publish(map));

        var camera = eye.Object.Add<Camera>();
        (camera.IsMain, camera.Far) = (true, 1000f);
        eye.Rotation = Rotation.Euler(90f, 0f, 0f);
        World2D.InitHexgonMap(120, 30, 2.5f);
        world = new GameObject("world").Add<World2D>();
        (world.enableCustomThumbHeight, world.customThumbHeightMin, world.customThumbHeightMax) = (true, 4000f, 4001f);
        GameLoop.Step();
        mountain = world.LoadMap(0, "isle", 0, 0, 0)!.GetNodePosition(40, 15);
        // the first map is read in one frame and drawn from the next one on
        GameLoop.Step();
    }

    [Fact]
    public void A_mountain_comes_by_its_size_and_stays_until_it_leaves_the_view()
    {
        Assert.Equal(0, Standing(height: 250f));    // too small to come from here
        Assert.Equal(Mountains, Standing(height: 150f));
        Assert.Equal(Mountains, Standing(height: 250f));    // but it stays
        Assert.Equal(60f, Scenes.FindAll<LRUPoolMarker>(includeInactive: false).First().Transform.Euler.Y, 0.1f);
        // the same map in another place, which nobody sees
        world.LoadMap(1, "isle", 0, 0, 1);
        world.UnloadMap(1);
        Assert.Equal(Mountains, Standing(height: 250f));
        Assert.Equal(0, Standing(height: 50f, away: 100f));
        Assert.Equal(Mountains, Standing(height: 50f));
        world.UnloadMap(0);
        Assert.Equal(0, Count());
    }

    [Fact]
    public void A_wood_that_was_felled_stays_away_until_it_may_come_back()
    {
        Standing(height: 50f);
        var (x, y) = world.mapInst!.GetNodeCoord(mountain.X, mountain.Y);
        world.RemoveForest(world.GetNodeIndex(x, y));
        Assert.Equal(Mountains - 1, Standing(height: 50f));
        world.RestoreForest(world.GetNodeIndex(x, y), restore: true);
        Assert.Equal(Mountains, Standing(height: 50f));
    }

    [Fact]
    public void It_goes_with_its_tile_and_with_the_world()
    {
        Assert.Equal(Mountains, Standing(height: 50f));
        var map = world.mapInst!.mapData;
        map.ClearTiles();
        Assert.Equal(0, Count());
        Assert.False(map.GetNode(40, 15).isValid);
        Assert.Equal(Mountains, Standing(height: 50f));
        EngineObject.DestroyNow(world.Object);
        Assert.Equal(0, Count());
    }

    [Fact]
    public void Late_ones_go_with_the_view_too()
    {
        // some still wait for their turn when the camera rises above their level
        Assert.InRange(Standing(height: 150f, frames: 2), 1, Mountains - 1);
        Assert.Equal(Mountains, Standing(height: 250f));
        Assert.Equal(0, Standing(height: 250f, away: 300f));

        // the same map in another place
        Standing(height: 150f, frames: 2);
        mountain = world.LoadMap(1, "isle", 0, 0, 1)!.GetNodePosition(40, 15);
        world.SetCurrentMap(1);
        Assert.Equal(0, Standing(height: 250f));
        Assert.Equal(Mountains, Standing(height: 150f));
    }

    int Standing(float height, float away = 0f, int frames = 5)
    {
        eye.Position = new(mountain.X + away, height, mountain.Y);
        for (var i = 0; i < frames; i++) GameLoop.Step();
        return Count();
    }

    static int Count() => Scenes.FindAll<LRUPoolMarker>(includeInactive: false).Count();
}
