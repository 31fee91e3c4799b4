using Trelm.Content;
using Trelm.Map;

namespace Trelm.Tests;

/// <summary>
/// Tests when large decorations, which are visible from far away, appear and disappear. The mountains of these tests appear when the camera
/// is at most 200 units high.
/// </summary>
public sealed class MountainTests : MapFixture
{
    /// <summary>Number of mountains on the map. It is greater than the number that can appear within two frames, which is 20.</summary>
    const int MountainCount = 24;

    /// <summary>Id of the mountains in the map editor, and of a decoration that the game does not know.</summary>
    const int MountainId = 9, UnknownId = 8;

    /// <summary>Rotation of the mountains, in steps of 60 degrees.</summary>
    const int MountainAngle = 1;

    /// <summary>Height of the camera at which no mountain appears, but those that are already visible stay.</summary>
    const float TooHigh = 250f;

    /// <summary>Height of the camera at which all mountains in view appear.</summary>
    const float LowEnough = 150f;

    /// <summary>Low height of the camera, from which it sees only the mountains and the ground around them.</summary>
    const float NearGround = 50f;

    /// <summary>The node in the middle of the first column of mountains.</summary>
    static readonly Int2 mountainNode = new(40, 15);

    readonly Transform camera = new GameObject("camera").Transform;
    readonly World2D world;
    Vector2 mountainPosition;

    /// <summary>Creates a map with mountains, and shows it with a camera that looks straight down.</summary>
    public MountainTests()
    {
        Manager.AddAsset("mountain", new GameObject("mountain"));
        var map = Create("isle", width: 120, height: 30, tile: 30);

        // The game has other ids for decorations than the map editor, so the map converts them. The game has no decoration with the id 4.
        // By default, decorations with a radius from 15 to 20 appear up to a camera height of 200.
        const int MountainIdInGame = 5, UnknownIdInGame = 4;
        map.foregroundInfo.AddForegroundObject(new() { ID = MountainIdInGame, assetPath = "mountain", radius = 18f });
        map.foregroundIDToRuntimeID[MountainId] = MountainIdInGame;
        map.foregroundIDToRuntimeID[UnknownId] = UnknownIdInGame;

        // The mountains stand in four columns and six rows, with mountainNode in the middle of the first column. Each of their nodes also
        // has the unknown decoration. Scripts can only remove decorations from nodes with forest, so the nodes have this terrain, too.
        var node = new MapNodeEditor { terrainType = TerrainType.Mountain | TerrainType.Forest, isForegroundLarge = true };
        node.AddForeground(MountainId, MountainAngle, allowDuplicated: false);
        node.AddForeground(UnknownId, angle: 0, allowDuplicated: false);
        const int Columns = 4, Rows = MountainCount / Columns;
        var firstRow = mountainNode.Y - Rows / 2;
        for (var i = 0; i < MountainCount; i++)
            map.mapDataEditor!.SetNode(mountainNode.X + i % Columns, firstRow + i / Columns, node, markDirty: true);
        Manager.AddAsset("isle", Publish(map));

        var cameraComponent = camera.Object.Add<Camera>();
        cameraComponent.IsMain = true;
        cameraComponent.Far = 1000f;
        camera.Rotation = Rotation.Euler(90f, 0f, 0f);

        // The map does not fade into its thumbnail in these tests.
        World2D.InitHexgonMap(width: 120, height: 30, gridInnerRadius: 2.5f);
        world = new GameObject("world").Add<World2D>();
        world.enableCustomThumbHeight = true;
        world.customThumbHeightMin = 4000f;
        world.customThumbHeightMax = 4001f;
        GameLoop.Step();
        mountainPosition = world.LoadMap(id: 0, "isle", pivotX: 0, pivotY: 0, loadType: 0)!.GetNodePosition(mountainNode.X, mountainNode.Y);

        // The first map is drawn one frame after it was loaded.
        GameLoop.Step();
    }

    [Fact]
    public void Mountain_appears_by_its_size_and_stays_until_it_leaves_the_view()
    {
        Assert.Equal(0, MoveCameraAndCount(TooHigh));                         // The camera is too high for mountains of this size.
        Assert.Equal(MountainCount, MoveCameraAndCount(LowEnough));
        Assert.Equal(MountainCount, MoveCameraAndCount(TooHigh));             // Mountains that are already visible stay.

        // The mountains are rotated as in the map editor, where an angle is given in steps of 60 degrees.
        Assert.Equal(MountainAngle * 60f, Scenes.FindAll<LRUPoolMarker>(includeInactive: false).First().Transform.Euler.Y, 0.1f);

        // Load the same map a second time. The load type 1 gives it another place in the world, where the camera does not see it. Unloading
        // this second map must not remove the mountains of the first one.
        world.LoadMap(id: 1, "isle", pivotX: 0, pivotY: 0, loadType: 1);
        world.UnloadMap(1);
        Assert.Equal(MountainCount, MoveCameraAndCount(TooHigh));

        // The mountains disappear when they leave the view or when their map is unloaded.
        Assert.Equal(0, MoveCameraAndCount(NearGround, distance: 100f));
        Assert.Equal(MountainCount, MoveCameraAndCount(NearGround));
        world.UnloadMap(0);
        Assert.Equal(0, CountDecorations());
    }

    [Fact]
    public void Removed_forest_stays_hidden_until_it_is_restored()
    {
        // Scripts can remove all decorations of a node with forest. The mountains of this test stand on such nodes, so remove one of them.
        MoveCameraAndCount(NearGround);
        var (x, y) = world.mapInst!.GetNodeCoord(mountainPosition.X, mountainPosition.Y);
        world.RemoveForest(world.GetNodeIndex(x, y));
        Assert.Equal(MountainCount - 1, MoveCameraAndCount(NearGround));
        world.RestoreForest(world.GetNodeIndex(x, y), restore: true);
        Assert.Equal(MountainCount, MoveCameraAndCount(NearGround));
    }

    [Fact]
    public void Mountains_are_removed_with_their_tile_and_with_the_world()
    {
        // Releasing the nodes of all tiles removes the mountains there.
        Assert.Equal(MountainCount, MoveCameraAndCount(NearGround));
        var map = world.mapInst!.mapData;
        map.ClearTiles();
        Assert.Equal(0, CountDecorations());
        Assert.False(map.GetNode(mountainNode.X, mountainNode.Y).isValid);

        // The next frames load the nodes again.
        Assert.Equal(MountainCount, MoveCameraAndCount(NearGround));
        EngineObject.DestroyNow(world.Object);
        Assert.Equal(0, CountDecorations());
    }

    [Fact]
    public void Mountains_that_appear_late_are_removed_with_the_view_or_the_map_too()
    {
        // All mountains in view are queued at once if the camera is low enough, but only ten of them appear in a frame. So some still wait
        // after two frames. The height of the camera no longer matters for them, so they also appear when it rises.
        Assert.InRange(MoveCameraAndCount(LowEnough, frameCount: 2), 1, MountainCount - 1);
        Assert.Equal(MountainCount, MoveCameraAndCount(TooHigh));
        Assert.Equal(0, MoveCameraAndCount(TooHigh, distance: 300f));

        // Load the same map a second time, and show it while some mountains of the first one are waiting. These no longer appear. With
        // loadType 1, the second map lies 12000 units to the right of the first one. Its mountains are not queued yet, because the camera
        // is too high.
        MoveCameraAndCount(LowEnough, frameCount: 2);
        mountainPosition = world.LoadMap(id: 1, "isle", pivotX: 0, pivotY: 0, loadType: 1)!.GetNodePosition(mountainNode.X, mountainNode.Y);
        world.SetCurrentMap(1);
        Assert.Equal(0, MoveCameraAndCount(TooHigh));
        Assert.Equal(MountainCount, MoveCameraAndCount(LowEnough));
    }

    /// <summary>Moves the camera above the mountains or away from them, and returns the number of visible ones after some frames.</summary>
    int MoveCameraAndCount(float height, float distance = 0f, int frameCount = 5)
    {
        camera.Position = new(mountainPosition.X + distance, height, mountainPosition.Y);
        for (var i = 0; i < frameCount; i++) GameLoop.Step();
        return CountDecorations();
    }

    static int CountDecorations() => Scenes.FindAll<LRUPoolMarker>(includeInactive: false).Count();
}
