using Trelm.Map;

namespace Trelm.Tests;

public sealed class FogOfWarManagerTests : MapFixture
{
    [Fact]
    public void Clouds_keep_their_mask_when_the_scene_is_loaded_again()
    {
        var cloudMaterial = new Material(Shader.Find("Unlit/Transparent Colored"));
        var first = CreateFog(cloudMaterial);
        Assert.Same(first, FogOfWarManager.Existing);
        var mask = cloudMaterial.MainTexture;
        Assert.True(mask.IsAlive());

        // The second component is destroyed, because there can be only one.
        var second = CreateFog(cloudMaterial);
        GameLoop.Step();
        Assert.False(second.IsAlive());
        Assert.Same(mask, cloudMaterial.MainTexture);
        Assert.True(mask.IsAlive());
    }

    [Fact]
    public void Whole_fog_is_drawn_again_even_if_the_view_jumps_meanwhile()
    {
        var world = LoadMaps(128);
        FogOfWarUtil.InitFogOfWarData(0, fullyVisible: false);

        // Uncover every second node, so that no block can be drawn as a whole and the work takes several frames.
        for (var node = 0; node < 128 * 128; node += 2) FogOfWarUtil.fowData.data![node] = true;
        var fog = CreateFog(new(Shader.Find("Unlit/Transparent Colored")));
        fog.fowMat = fog.fowCombineMat;
        fog.fowCopyMat = fog.fowCombineMat;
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

        IEnumerable<int> BlocksToDraw() => Enumerable.Range(0, 16 * 16).Where(block => blocks.IsBlockDirty(block));
    }

    [Fact]
    public void Masks_cover_the_map_with_a_margin_and_follow_it()
    {
        var world = LoadMaps(128, 32);
        FogOfWarUtil.InitFogOfWarData(0, fullyVisible: true);
        var fog = CreateFog(new(Shader.Find("Unlit/Transparent Colored")));
        fog.fowMat = fog.fowCombineMat;

        // The margin is five nodes wide on each side, although some of these nodes belong to the other map.
        var bounds = UpdateFog();
        Assert.Equal(138f * 5f, 1f / bounds.Z, 0.1f);
        world.LoadMap(0, "map0", 0, 0, loadType: 1);
        Assert.Equal(bounds.X + 12000f, UpdateFog().X);

        Vector4 UpdateFog()
        {
            fog.UpdateFog(default, default);
            return fog.fowCombineMat!.GetVector(MapShader.ViewBounds);
        }
    }

    [Fact]
    public void Uncovered_nodes_are_kept_only_for_the_same_map()
    {
        LoadMaps(32, 64);
        FogOfWarUtil.InitFogOfWarData(0, fullyVisible: false);
        FogOfWarUtil.fowData.data![0] = true;
        FogOfWarUtil.InitFogOfWarData(0, fullyVisible: true);
        FogOfWarUtil.SetFogFullyVisible(false);
        Assert.Equal(1, FogOfWarUtil.GetUnlockFogCount());
        FogOfWarUtil.InitFogOfWarData(1, fullyVisible: true);
        FogOfWarUtil.SetFogFullyVisible(false);
        Assert.Equal(64 * 64, FogOfWarUtil.GetTotalFogCount());
        Assert.Equal(0, FogOfWarUtil.GetUnlockFogCount());
    }

    [Fact]
    public void Fog_that_is_hidden_temporarily_returns_with_the_next_map()
    {
        LoadMaps(32, 64);
        FogOfWarUtil.InitFogOfWarData(0, fullyVisible: false);
        FogOfWarUtil.refreshFog = false;
        FogOfWarUtil.ToggleTempUnlockAllFog(0, true);
        Assert.True(DrawnFog().isFullyVisible);
        Assert.Equal(new(32, 32), DrawnFog().size);
        Assert.True(FogOfWarUtil.refreshFog);

        FogOfWarUtil.InitFogOfWarData(1, fullyVisible: false);
        Assert.False(DrawnFog().isFullyVisible);
        Assert.Equal(0, FogOfWarUtil.GetAreaFogData(40, 40));
        FogOfWarUtil.InitFogOfWarData(0, fullyVisible: true);
        Assert.Equal(1, FogOfWarUtil.GetAreaFogData(3, 3));

        FogOfWarUtil.refreshFog = false;
        FogOfWarUtil.SetFogFullyVisible(false);
        Assert.True(FogOfWarUtil.refreshFog);

        static FogOfWarComponent DrawnFog() => FogOfWarManager.GetCurrentFogOfWarComponent();
    }

    /// <summary>Loads square maps of the given sizes. In the grid of the world, they touch each other at their corners.</summary>
    World2D LoadMaps(params int[] sizes)
    {
        World2D.InitHexgonMap(sizes.Sum(), sizes.Sum(), 2.5f);
        var world = new GameObject("world").Add<World2D>();
        MapMgr.Instance.CreateMapArea();
        var firstNode = 0;
        for (var id = 0; id < sizes.Length; id++)
        {
            var map = Publish(Create($"map{id}", sizes[id], sizes[id], 16));
            map.nodePerMap = new(sizes[id], sizes[id]);
            Manager.AddAsset($"map{id}", map);
            world.LoadMap(id, $"map{id}", firstNode, firstNode, id);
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
