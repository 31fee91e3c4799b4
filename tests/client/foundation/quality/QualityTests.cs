using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.Shell;

namespace Trelm.Tests.Foundation;

public sealed class QualityTests : RunTest
{
    readonly QualityCtrlMgr quality;

    public QualityTests()
    {
        KeyValueStore.Clear();
        quality = QualityCtrlMgr.Instance;
    }

    [Fact]
    public void Quality_levels_come_from_the_settings_and_are_high_by_default()
    {
        // Before the settings are applied, the frame rate has the level Middle.
        Assert.Equal(FeatureLevel.Middle, quality.GetFeatureLevel(FeatureType.FPS));

        // Store a level for the shadows, and invalid numbers for the assets and the water. Then apply the stored levels.
        KeyValueStore.Set("Shadow", (int)FeatureLevel.Low);
        KeyValueStore.Set("Asset", 99);
        KeyValueStore.Set("Water", -5);
        Screen.SwapInterval = 1;
        LuaAssistantCommonUtil.ToggleQualitySetting();

        // The shadows have the level Low, at which they are drawn up to a distance of 70.
        Assert.Equal(70f, quality.GetFeature<FeatureShadow>(FeatureType.Shadow)!.cullingDistance);
        // No level is stored for the frame rate, so it has the level High. This means 60 frames per second, without waiting for the
        // refreshes of the screen.
        Assert.Equal((60, 0), (App.TargetFrameRate, Screen.SwapInterval));
        // The number 99 becomes the highest level, High. At this level, unused assets and instances are kept for 45 seconds.
        Assert.Equal((45f, 45f), (ResourcesMgr.assetUnloadTime, ResourcesMgr.instanceDestroyTime));
        // The number -5 becomes the lowest level, Off.
        Assert.Equal(FeatureLevel.Off, quality.GetFeatureLevel(FeatureType.Water));
        Assert.Equal(FeatureLevel.Off, quality.GetFeatureLevel(FeatureType.Unknown));       // There is no such feature.
    }

    [Fact]
    public void The_level_Off_has_its_own_values_and_does_not_change_the_frame_rate()
    {
        App.TargetFrameRate = 42;
        quality.ToggleLevels(FeatureLevel.Off);
        Assert.Equal(42, App.TargetFrameRate);
        // At the level Off, there are no shadows, and unused assets are kept for 15 seconds.
        Assert.Equal(0f, quality.GetFeature<FeatureShadow>(FeatureType.Shadow)!.cullingDistance);
        Assert.Equal(15f, ResourcesMgr.assetUnloadTime);

        // The two limits for effects are the same as at the level Low. The second one keeps its default value.
        const int DefaultMaxCount = 300;
        var particles = quality.GetFeature<FeatureParticles>(FeatureType.Particles)!;
        particles.SetEffectMinCount(low: 10, middle: 20, high: 30);
        Assert.Equal((10, DefaultMaxCount), (particles.effectMinCount, particles.effectMaxCount));
    }

    [Theory]
    [InlineData(FeatureLevel.Low, 20, 10f, 1, 4)]
    [InlineData(FeatureLevel.Middle, 30, 20f, 2, 5)]
    [InlineData(FeatureLevel.High, 50, 30f, 3, 6)]
    public void Scripts_can_set_the_values_of_each_quality_level(
        FeatureLevel level, int frameRate, float shadowDistance, int minEffects, int maxEffects)
    {
        // Each call sets the values for the levels Low, Middle and High.
        LuaAssistantCommonUtil.SetTargetFPS(20, 30, 50);
        LuaAssistantCommonUtil.SetShadowDistance(10f, 20f, 30f);
        LuaAssistantCommonUtil.SetEffectLimitation([1, 2, 3], [4, 5, 6]);
        quality.ToggleLevels(level);
        var particles = quality.GetFeature<FeatureParticles>(FeatureType.Particles)!;
        var shadow = quality.GetFeature<FeatureShadow>(FeatureType.Shadow)!;
        Assert.Equal((frameRate, shadowDistance), (App.TargetFrameRate, shadow.cullingDistance));
        Assert.Equal((minEffects, maxEffects), (particles.effectMinCount, particles.effectMaxCount));
    }

    [Fact]
    public void The_listener_of_a_feature_is_called_each_time_that_its_level_is_set()
    {
        List<FeatureLevel> receivedLevels = [];
        quality.RegistChangeEvent(FeatureType.Shadow, _ => throw new InvalidOperationException("replaced"));
        quality.RegistChangeEvent(FeatureType.Shadow, receivedLevels.Add);
        quality.SetFeatureLevel(FeatureType.Shadow, FeatureLevel.Low);
        quality.SetFeatureLevel(FeatureType.Shadow, FeatureLevel.Low);
        // New values for the levels apply the current level once more.
        quality.GetFeature<FeatureShadow>(FeatureType.Shadow)!.SetCullingDistance(low: 50f, middle: 80f, high: 120f);
        Assert.Equal([FeatureLevel.Low, FeatureLevel.Low, FeatureLevel.Low], receivedLevels);
        Assert.Equal(50f, quality.GetFeature<FeatureShadow>(FeatureType.Shadow)!.cullingDistance);
        Assert.Null(quality.GetFeature<FeatureWater>(FeatureType.Shadow));      // The feature has another class.
    }

    [Fact]
    public void Only_the_first_level_of_the_texture_quality_is_applied()
    {
        List<FeatureLevel> receivedLevels = [];
        quality.RegistChangeEvent(FeatureType.Texture, receivedLevels.Add);
        quality.SetFeatureLevel(FeatureType.Texture, FeatureLevel.Low);
        quality.SetFeatureLevel(FeatureType.Texture, FeatureLevel.High);
        // Each change would reload all textures, so the second level is ignored. At the level Low, the largest mip level is left out. The
        // listener is called both times, and receives the level that is applied.
        Assert.Equal(1, Texture.SkippedMipLevels);
        Assert.Equal([FeatureLevel.Low, FeatureLevel.Low], receivedLevels);
    }

    [Fact]
    public void New_values_of_a_level_are_applied_at_once_except_for_textures()
    {
        quality.GetFeature<FeatureFPS>(FeatureType.FPS)!.SetTargetFPS(low: 20, middle: 25, high: 50);
        quality.GetFeature<FeatureAsset>(FeatureType.Asset)!.SetUnloadInterval(low: 5f, middle: 6f, high: 7f);
        // By default, the frame rate has the level Middle, and the assets have the level High.
        Assert.Equal((25, 7f), (App.TargetFrameRate, ResourcesMgr.assetUnloadTime));

        // For textures, the new value is used only after RefreshFeature, which applies the same level again. The value is the number of mip
        // levels that are left out.
        quality.SetFeatureLevel(FeatureType.Texture, FeatureLevel.High);
        quality.GetFeature<FeatureTexture>(FeatureType.Texture)!.SetTextureQuality(low: 3, middle: 2, high: 1);
        Assert.Equal(0, Texture.SkippedMipLevels);
        quality.RefreshFeature(FeatureType.Texture);
        Assert.Equal(1, Texture.SkippedMipLevels);
    }

    [Theory]
    [InlineData(FeatureLevel.High, "LOD_HIGH")]
    [InlineData(FeatureLevel.Middle, "LOD_MID")]
    [InlineData(FeatureLevel.Low, "LOD_LOW")]
    [InlineData(FeatureLevel.Off, "LOD_LOW")]
    public void A_material_uses_only_the_shader_variant_of_its_quality_level(FeatureLevel level, string keyword)
    {
        Material material = new((Shader?)null);
        QualityCtrlMgr.UpdateMatByFeatureLevel(material, FeatureLevel.Middle);
        QualityCtrlMgr.UpdateMatByFeatureLevel(material, level);
        Assert.Equal([keyword], material.Keywords);
    }

    [Fact]
    public void New_fog_uses_the_quality_level_that_was_set_before()
    {
        Material cloud = new((Shader?)null);
        quality.SetFeatureLevel(FeatureType.FogOfWar, FeatureLevel.Low);
        new GameObject("fog").Add<FogOfWarManager>(fog => fog.fowCombineMat = cloud);
        Assert.Equal(["LOD_LOW"], cloud.Keywords);
    }
}
