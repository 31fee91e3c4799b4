using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public sealed class QualityTests : RunTest
{
    readonly QualityCtrlMgr quality;

    public QualityTests()
    {
        KeyValueStore.Clear();
        quality = QualityCtrlMgr.Instance;
    }

    public override void Dispose()
    {
        Texture.MasterLimit = 0;
        base.Dispose();
    }

    [Fact]
    public void Levels_come_from_the_settings_and_are_high_without_them()
    {
        Assert.Equal(FeatureLevel.Middle, quality.GetFeatureLevel(FeatureType.FPS));
        KeyValueStore.Set("Shadow", 1);
        KeyValueStore.Set("Asset", 99);
        KeyValueStore.Set("Water", -5);
        quality.ToggleFeatureFromSettings();
        Assert.Equal(70f, quality.GetFeature<FeatureShadow>(FeatureType.Shadow)!.cullingDistance);
        Assert.Equal(60, App.TargetFrameRate);
        Assert.Equal((45f, 45f), (ResourcesMgr.assetUnloadTime, ResourcesMgr.instanceDestroyTime));
        Assert.Equal(FeatureLevel.Off, quality.GetFeatureLevel(FeatureType.Water));
        Assert.Equal(FeatureLevel.Off, quality.GetFeatureLevel(FeatureType.Unknown));
    }

    [Fact]
    public void Off_has_values_of_its_own_and_leaves_the_frame_rate()
    {
        App.TargetFrameRate = 42;
        quality.ToggleLevels(FeatureLevel.Off);
        var particles = quality.GetFeature<FeatureParticles>(FeatureType.Particles)!;
        particles.SetEffectMinCount(10, 20, 30);
        Assert.Equal((0f, 10, 300, 15f, 42), (
            quality.GetFeature<FeatureShadow>(FeatureType.Shadow)!.cullingDistance,
            particles.effectMinCount, particles.effectMaxCount, ResourcesMgr.assetUnloadTime, App.TargetFrameRate));
    }

    [Fact]
    public void The_one_listener_hears_of_every_toggle()
    {
        List<FeatureLevel> heard = [];
        quality.RegistChangeEvent(FeatureType.Shadow, _ => throw new InvalidOperationException("replaced"));
        quality.RegistChangeEvent(FeatureType.Shadow, heard.Add);
        quality.SetFeatureLevel(FeatureType.Shadow, FeatureLevel.Low);
        quality.SetFeatureLevel(FeatureType.Shadow, FeatureLevel.Low);
        quality.GetFeature<FeatureShadow>(FeatureType.Shadow)!.SetCullingDistance(50f, 80f, 120f);
        Assert.Equal([FeatureLevel.Low, FeatureLevel.Low, FeatureLevel.Low], heard);
        Assert.Equal(50f, quality.GetFeature<FeatureShadow>(FeatureType.Shadow)!.cullingDistance);
        Assert.Null(quality.GetFeature<FeatureWater>(FeatureType.Shadow));
    }

    [Fact]
    public void Textures_change_once_unless_forced()
    {
        List<FeatureLevel> heard = [];
        quality.RegistChangeEvent(FeatureType.Texture, heard.Add);
        quality.SetFeatureLevel(FeatureType.Texture, FeatureLevel.Low);
        quality.SetFeatureLevel(FeatureType.Texture, FeatureLevel.High);
        Assert.Equal(1, Texture.MasterLimit);
        Assert.Equal([FeatureLevel.Low, FeatureLevel.Low], heard);
    }

    [Theory]
    [InlineData(FeatureLevel.High, "LOD_HIGH")]
    [InlineData(FeatureLevel.Middle, "LOD_MID")]
    [InlineData(FeatureLevel.Low, "LOD_LOW")]
    [InlineData(FeatureLevel.Off, "LOD_LOW")]
    public void A_material_has_one_level_of_detail(FeatureLevel level, string keyword)
    {
        Material material = new((Shader?)null);
        QualityCtrlMgr.UpdateMatByFeatureLevel(material, FeatureLevel.Middle);
        QualityCtrlMgr.UpdateMatByFeatureLevel(material, level);
        Assert.Equal([keyword], material.Keywords);
    }
}
