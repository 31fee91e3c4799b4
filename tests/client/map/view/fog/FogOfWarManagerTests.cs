using Trelm.Map;

namespace Trelm.Tests;

public sealed class FogOfWarManagerTests : MapFixture
{
    const float NodeInnerRadius = 2.5f;

    [Fact]
    public void Clouds_keep_their_mask_when_the_scene_is_loaded_again()
    {
        var cloudMaterial = new Material(Shader.Find("Unlit/Transparent Colored"));
        var first = CreateFog(cloudMaterial);
        Assert.Same(first, FogOfWarManager.Existing);
        var mask = cloudMaterial.MainTexture;
        Assert.True(mask.IsAlive());

        // The scene contains the fog, so loading it again creates a second component. This one is destroyed, because there can be only one.
        var second = CreateFog(cloudMaterial);
        GameLoop.Step();
        Assert.False(second.IsAlive());
        Assert.Same(mask, cloudMaterial.MainTexture);
        Assert.True(mask.IsAlive());
    }

    [Fact]
    public void Whole_fog_is_drawn_again_even_if_the_view_jumps_meanwhile()
    {
        const int MapSize = 128, BlockSize = 8, BlockCount = MapSize / BlockSize * (MapSize / BlockSize);
        var world = LoadMaps(MapSize);
        FogOfWarUtil.InitFogOfWarData(collectionID: 0, fullyVisible: false);

        // Uncover every second node, so that no block can be drawn as a whole and the work takes several frames.
        for (var node = 0; node < MapSize * MapSize; node += 2) FogOfWarUtil.fowData.data![node] = true;

        // The masks are only updated if there are materials for them. What the masks look like does not matter here, so use the material of
        // the clouds for all of them.
        var fog = CreateFog(new(Shader.Find("Unlit/Transparent Colored")));
        fog.fowMat = fog.fowCombineMat;
        fog.fowCopyMat = fog.fowCombineMat;

        // After one frame, some blocks still have to be drawn. Then the view jumps to another part of the map. The second round begins with
        // a request to draw the whole fog again.
        var blocks = FogOfWarUtil.fogBlockData!;
        for (var round = 0; round < 2; round++)
        {
            UpdateFog(0, 100);
            Assert.NotEmpty(BlocksToDraw());
            for (var frame = 0; frame < 10; frame++) UpdateFog(110, 120);
            Assert.Empty(BlocksToDraw());
            FogOfWarUtil.refreshFog = true;
        }

        void UpdateFog(int firstNode, int lastNode) =>
            fog.UpdateFog(world.GetPosition(firstNode, firstNode), world.GetPosition(lastNode, lastNode));

        IEnumerable<int> BlocksToDraw() => Enumerable.Range(0, BlockCount).Where(block => blocks.IsBlockDirty(block));
    }

    [Fact]
    public void Masks_cover_the_map_with_a_margin_and_follow_it()
    {
        // LoadMaps() loads two maps, and draws the second one far away from the first one.
        const int MapSize = 128, SecondMapSize = 32, Margin = 5;
        var world = LoadMaps(MapSize, SecondMapSize);
        FogOfWarUtil.InitFogOfWarData(collectionID: 0, fullyVisible: true);

        // The fog is only updated if it also has a material for its masks. What the masks look like does not matter here, so any material
        // will do.
        Material anyMaterial = new(Shader.Find("Unlit/Transparent Colored"));
        var fog = CreateFog(cloudMaterial: anyMaterial);
        fog.fowMat = anyMaterial;

        // The mask covers the first map and a margin on each side. In the grid of the world, the second map follows directly after the
        // first one, so some of its nodes lie in the margin. They are drawn far away, and the mask must not extend to that place. Z is 1
        // divided by the width of the mask.
        var bounds = UpdateFog();
        Assert.Equal((MapSize + 2 * Margin) * 2f * NodeInnerRadius, 1f / bounds.Z, 0.1f);

        // Load the first map again. The load type 1 draws it farther to the right.
        const float OffsetOfLoadType1 = 12000f;
        world.LoadMap(id: 0, "map0", pivotX: 0, pivotY: 0, loadType: 1);
        Assert.Equal(bounds.X + OffsetOfLoadType1, UpdateFog().X);

        // Returns the part of the world that the mask covers: its minimum corner, and 1 divided by its size.
        Vector4 UpdateFog()
        {
            fog.UpdateFog(min: default, max: default);
            return fog.fowCombineMat!.GetVector(MapShader.ViewBounds);
        }
    }

    [Fact]
    public void Uncovered_nodes_are_kept_only_for_the_same_map()
    {
        // Cover the first map, and uncover a single node.
        LoadMaps(32, 64);
        FogOfWarUtil.InitFogOfWarData(collectionID: 0, fullyVisible: false);
        FogOfWarUtil.fowData.data![0] = true;

        // Set up the fog of the same map again, this time without covering the map. The single node is still stored.
        FogOfWarUtil.InitFogOfWarData(collectionID: 0, fullyVisible: true);

        // Now the whole map counts as uncovered. End this, so that only the stored node counts.
        FogOfWarUtil.SetFogFullyVisible(false);
        Assert.Equal(1, FogOfWarUtil.GetUnlockFogCount());

        // The same steps for the second map discard the stored node. All of its 64 x 64 nodes are covered.
        FogOfWarUtil.InitFogOfWarData(collectionID: 1, fullyVisible: true);
        FogOfWarUtil.SetFogFullyVisible(false);
        Assert.Equal(64 * 64, FogOfWarUtil.GetTotalFogCount());
        Assert.Equal(0, FogOfWarUtil.GetUnlockFogCount());
    }

    [Fact]
    public void Fog_that_is_hidden_temporarily_returns_with_the_next_map()
    {
        // The first map has 32 x 32 nodes. Hide its fog temporarily, which also requests that the fog is drawn again.
        LoadMaps(32, 64);
        FogOfWarUtil.InitFogOfWarData(collectionID: 0, fullyVisible: false);
        FogOfWarUtil.refreshFog = false;
        FogOfWarUtil.ToggleTempUnlockAllFog(collectionID: 0, b: true);
        Assert.True(DrawnFog().isFullyVisible);
        Assert.Equal(new(32, 32), DrawnFog().size);
        Assert.True(FogOfWarUtil.refreshFog);

        // Set up the fog of the second map. Its fog is drawn now, and is no longer hidden. The map begins at node (32, 32) of the world, so
        // node (40, 40) lies on it.
        const int Covered = 0, Uncovered = 1;
        FogOfWarUtil.InitFogOfWarData(collectionID: 1, fullyVisible: false);
        Assert.False(DrawnFog().isFullyVisible);
        Assert.Equal(Covered, FogOfWarUtil.GetAreaFogData(40, 40));

        // Show the first map again, this time without fog.
        FogOfWarUtil.InitFogOfWarData(collectionID: 0, fullyVisible: true);
        Assert.Equal(Uncovered, FogOfWarUtil.GetAreaFogData(3, 3));

        // Restoring the fog requests that the whole fog is drawn again.
        FogOfWarUtil.refreshFog = false;
        FogOfWarUtil.SetFogFullyVisible(false);
        Assert.True(FogOfWarUtil.refreshFog);

        static FogOfWarComponent DrawnFog() => FogOfWarManager.GetCurrentFogOfWarComponent();
    }

    /// <summary>
    /// Loads one or two square maps of the given sizes. In the grid of the world, they touch each other at their corners, but they are
    /// drawn 12000 units apart.
    /// </summary>
    World2D LoadMaps(params int[] sizes)
    {
        World2D.InitHexgonMap(sizes.Sum(), sizes.Sum(), NodeInnerRadius);
        var world = new GameObject("world").Add<World2D>();
        MapMgr.Instance.CreateMapArea();
        var firstNode = 0;
        for (var id = 0; id < sizes.Length; id++)
        {
            var map = Publish(Create($"map{id}", sizes[id], sizes[id], tile: 16));
            map.nodePerMap = new(sizes[id], sizes[id]);
            Manager.AddAsset($"map{id}", map);

            // The load type selects where a map is drawn. The positions for 0 and 1 are 12000 units apart.
            world.LoadMap(id, $"map{id}", pivotX: firstNode, pivotY: firstNode, loadType: id);
            firstNode += sizes[id];
        }
        return world;
    }

    /// <summary>Creates the fog in the same way as the scene of a map: the component has its material before it is activated.</summary>
    static FogOfWarManager CreateFog(Material cloudMaterial)
    {
        var obj = new GameObject("Fog");
        obj.SetActive(false);
        var fog = obj.Add<FogOfWarManager>();
        fog.fowCombineMat = cloudMaterial;
        obj.SetActive(true);
        return fog;
    }
}
