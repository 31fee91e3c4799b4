using Trelm.Map;

namespace Trelm.Tests;

public sealed class FogOfWarManagerTests : MapFixture
{
    [Fact]
    public void The_cloud_keeps_its_mask_when_the_map_is_opened_again()
    {
        var cloud = new Material(Shader.Find("Unlit/Transparent Colored"));
        var first = Open(cloud);
        Assert.Same(first, FogOfWarManager.Existing);
        var mask = cloud.MainTexture;
        Assert.True(mask.IsAlive());

        var twin = Open(cloud);
        GameLoop.Step();

        Assert.False(twin.IsAlive());
        Assert.Same(mask, cloud.MainTexture);
        Assert.True(mask.IsAlive());
    }

    [Fact]
    public void All_fog_is_drawn_anew_wherever_the_view_jumps_meanwhile()
    {
        var world = LoadMaps(128);
        FogOfWarUtil.InitFogOfWarData(0, fullyVisible: false);
        for (var node = 0; node < 128 * 128; node += 2) FogOfWarUtil.fowData.data![node] = true;
        var fog = Open(new(Shader.Find("Unlit/Transparent Colored")));
        fog.fowMat = fog.fowCopyMat = fog.fowCombineMat;
        var blocks = FogOfWarUtil.fogBlockData!;
        for (var round = 0; round < 2; round++)
        {
            Look(0, 100);
            Assert.NotEmpty(Waiting());
            for (var frame = 0; frame < 10; frame++) Look(110, 120);
            Assert.Empty(Waiting());
            FogOfWarUtil.refreshFog = true;
        }

        void Look(int from, int to) => fog.UpdateFog(world.GetPosition(from, from), world.GetPosition(to, to));
        IEnumerable<int> Waiting() => Enumerable.Range(0, 16 * 16).Where(block => blocks.IsBlockDirty(block));
    }

    [Fact]
    public void The_fog_lies_where_its_map_does()
    {
        var world = LoadMaps(128, 32);
        FogOfWarUtil.InitFogOfWarData(0, fullyVisible: true);
        var fog = Open(new(Shader.Find("Unlit/Transparent Colored")));
        fog.fowMat = fog.fowCombineMat;
        var bounds = Look();
        // with five nodes around it, of which the last belong to the other map
        Assert.Equal(138f * 5f, 1f / bounds.Z, 0.1f);
        world.LoadMap(0, "map0", 0, 0, loadType: 1);
        Assert.Equal(bounds.X + 12000f, Look().X);

        Vector4 Look()
        {
            fog.UpdateFog(default, default);
            return fog.fowCombineMat!.GetVector(MapShader.ViewBounds);
        }
    }

    [Fact]
    public void A_map_that_begins_open_keeps_no_holes_of_the_last_one()
    {
        LoadMaps(32, 64);
        FogOfWarUtil.InitFogOfWarData(0, fullyVisible: false);
        FogOfWarUtil.fowData.data![0] = true;
        FogOfWarUtil.InitFogOfWarData(0, fullyVisible: true);
        FogOfWarUtil.SetFogFullyVisible(false);
        Assert.Equal(1, FogOfWarUtil.GetUnlockFogCount());
        FogOfWarUtil.InitFogOfWarData(1, fullyVisible: true);
        FogOfWarUtil.SetFogFullyVisible(false);
        Assert.Equal((64 * 64, 0), (FogOfWarUtil.GetTotalFogCount(), FogOfWarUtil.GetUnlockFogCount()));
    }

    [Fact]
    public void Everything_is_shown_for_a_while_or_until_the_next_map()
    {
        LoadMaps(32, 64);
        FogOfWarUtil.InitFogOfWarData(0, fullyVisible: false);
        FogOfWarUtil.refreshFog = false;
        FogOfWarUtil.ToggleTempUnlockAllFog(0, true);
        Assert.Equal((true, new Int2(32, 32), true), (Drawn().isFullyVisible, Drawn().size, FogOfWarUtil.refreshFog));
        FogOfWarUtil.InitFogOfWarData(1, fullyVisible: false);
        Assert.Equal((false, 0), (Drawn().isFullyVisible, FogOfWarUtil.GetAreaFogData(40, 40)));
        FogOfWarUtil.InitFogOfWarData(0, fullyVisible: true);
        Assert.Equal(1, FogOfWarUtil.GetAreaFogData(3, 3));
        FogOfWarUtil.refreshFog = false;
        FogOfWarUtil.SetFogFullyVisible(false);
        Assert.True(FogOfWarUtil.refreshFog);

        static FogOfWarComponent Drawn() => FogOfWarManager.GetCurrentFogOfWarComponent();
    }

    /// <summary>Square maps, corner to corner.</summary>
    World2D LoadMaps(params int[] sizes)
    {
        World2D.InitHexgonMap(sizes.Sum(), sizes.Sum(), 2.5f);
        var world = new GameObject("world").Add<World2D>();
        MapMgr.Instance.CreateMapArea();
        for (int id = 0, corner = 0; id < sizes.Length; corner += sizes[id++])
        {
            var map = Publish(Create($"map{id}", sizes[id], sizes[id], 16));
            map.nodePerMap = new(sizes[id], sizes[id]);
            Manager.AddAsset($"map{id}", map);
            world.LoadMap(id, $"map{id}", corner, corner, id);
        }
        return world;
    }

    /// <summary>What a map's scene brings along.</summary>
    static FogOfWarManager Open(Material cloud)
    {
        var place = new GameObject("Fog");
        place.SetActive(false);
        var fog = place.Add<FogOfWarManager>();
        fog.fowCombineMat = cloud;
        place.SetActive(true);
        return fog;
    }
}
