using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Shell;

/// <summary>Addresses of the servers, and what the levels of quality mean.</summary>
public static partial class LuaAssistantCommonUtil
{
    static BackdoorInfo? Remote => VersionUpdateSystem.Instance?.BackdoorInfo;

    public static bool IsInternetServer() => !string.IsNullOrEmpty(VersionConst.BackdoorServerUrl);
    public static string GetInternetServerUrl() => VersionConst.BackdoorServerUrl;
    public static int GetInternetServerPort() => VersionConst.BackdoorServerPort;

    /// <summary>0 before the remote configuration is known.</summary>
    public static int GetImGameId() => Remote?.ImGameId ?? 0;

    /// <summary>Empty before the remote configuration is known.</summary>
    public static string GetImServerEnvId() => Remote?.ImServerEnvId ?? "";

    /// <inheritdoc cref="GetImServerEnvId"/>
    public static string GetImLanguage() => Remote?.ImLanguage ?? "";

    /// <inheritdoc cref="GetImServerEnvId"/>
    public static string GetImChannelId() => Remote?.ImChannelId ?? "";

    public static void ToggleQualitySetting() => QualityCtrlMgr.Instance.ToggleFeatureFromSettings();

    public static void SetShadowDistance(float shadowDistLow, float shadowDistMiddle, float shadowDistHigh) =>
        Feature<FeatureShadow>(FeatureType.Shadow)?.SetCullingDistance(shadowDistLow, shadowDistMiddle, shadowDistHigh);

    public static void SetTargetFPS(int fpsLow, int fpsMiddle, int fpsHigh) =>
        Feature<FeatureFPS>(FeatureType.FPS)?.SetTargetFPS(fpsLow, fpsMiddle, fpsHigh);

    public static void SetTextureQuality(int low, int middle, int high) =>
        Feature<FeatureTexture>(FeatureType.Texture)?.SetTextureQuality(low, middle, high);

    public static void SetAssetUnloadTime(int low, int middle, int high) =>
        Feature<FeatureAsset>(FeatureType.Asset)?.SetUnloadInterval(low, middle, high);

    /// <summary>How many effects may play: a number for each of the three levels.</summary>
    public static void SetEffectLimitation(int[] minLimitaitons, int[] maxLimitations)
    {
        if (Feature<FeatureParticles>(FeatureType.Particles) is not { } particles) return;
        particles.SetEffectMinCount(minLimitaitons[0], minLimitaitons[1], minLimitaitons[2]);
        particles.SetEffectMaxCount(maxLimitations[0], maxLimitations[1], maxLimitations[2]);
    }

    public static void InitEffectCategory(int[] categories, EffectCtrlMgr.ActionType[] actions, float[] lowWeights, float[] highWeights) =>
        EffectCtrlMgr.Instance.Init(categories, actions, lowWeights, highWeights);

    public static void SetResourceAutoMergeTime(
        float assetUnloadTime, float instanceDestroyTime, float poolDeinitTime, int unloadUnusedCount, float unloadUnusedTime, bool unloadAllCache)
    {
        ResourcesMgr.assetUnloadTime = assetUnloadTime;
        ResourcesMgr.instanceDestroyTime = instanceDestroyTime;
        ResourcesMgr.poolDeinitTime = poolDeinitTime;
        ResourcesMgr.unloadUnusedCount = unloadUnusedCount;
        ResourcesMgr.unloadUnusedTime = unloadUnusedTime;
        ResourcesMgr.unloadAllCache = unloadAllCache;
    }

    static T? Feature<T>(FeatureType type) where T : IFeature => QualityCtrlMgr.Instance.GetFeature<T>(type);
}
