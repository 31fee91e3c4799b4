using Trelm.Map;

namespace Trelm.Tests;

public sealed class FogOfWarManagerTests : RunTest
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
