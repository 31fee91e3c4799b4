using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Shell;

/// <summary>This part of the class provides server addresses and chat settings, and defines what each quality level means.</summary>
public static partial class LuaAssistantCommonUtil
{
    /// <summary>The remote configuration, or null until it has been downloaded.</summary>
    static BackdoorInfo? Remote => VersionUpdateSystem.Instance?.BackdoorInfo;

    public static bool IsInternetServer() => !string.IsNullOrEmpty(VersionConst.BackdoorServerUrl);
    public static string GetInternetServerUrl() => VersionConst.BackdoorServerUrl;
    public static int GetInternetServerPort() => VersionConst.BackdoorServerPort;

    /// <summary>Returns the game's id in the chat service, or 0 until the remote configuration has been loaded.</summary>
    public static int GetImGameId() => Remote?.ImGameId ?? 0;

    // The chat library needs the following three values when it starts. They are empty until the remote configuration has been loaded.

    /// <summary>Returns the id of the environment that the chat service uses, such as the one for tests.</summary>
    public static string GetImServerEnvId() => Remote?.ImServerEnvId ?? "";

    /// <summary>Returns the language of the chat service.</summary>
    public static string GetImLanguage() => Remote?.ImLanguage ?? "";

    /// <summary>Returns the channel id with which the game registers in the chat service.</summary>
    public static string GetImChannelId() => Remote?.ImChannelId ?? "";

    /// <summary>Applies the quality levels that are stored in the player's settings.</summary>
    public static void ToggleQualitySetting() => QualityCtrlMgr.Instance.ToggleFeatureFromSettings();

    /// <summary>Sets up to which distance shadows are drawn, for each quality level.</summary>
    public static void SetShadowDistance(float shadowDistLow, float shadowDistMiddle, float shadowDistHigh) =>
        Feature<FeatureShadow>(FeatureType.Shadow)?.SetCullingDistance(shadowDistLow, shadowDistMiddle, shadowDistHigh);

    /// <summary>Sets the number of frames per second for each quality level.</summary>
    public static void SetTargetFPS(int fpsLow, int fpsMiddle, int fpsHigh) =>
        Feature<FeatureFPS>(FeatureType.FPS)?.SetTargetFPS(fpsLow, fpsMiddle, fpsHigh);

    public static void SetTextureQuality(int low, int middle, int high) =>
        Feature<FeatureTexture>(FeatureType.Texture)?.SetTextureQuality(low, middle, high);

    /// <summary>Sets after how many seconds unused assets and objects are destroyed, for each quality level.</summary>
    public static void SetAssetUnloadTime(int low, int middle, int high) =>
        Feature<FeatureAsset>(FeatureType.Asset)?.SetUnloadInterval(low, middle, high);

    /// <summary>Sets how many effects may exist at once. Each array has one limit per quality level: low, middle, high.</summary>
    /// <param name="minLimitaitons">Limits while the game runs slowly.</param>
    /// <param name="maxLimitations">Limits while the game reaches its frame rate.</param>
    public static void SetEffectLimitation(int[] minLimitaitons, int[] maxLimitations)
    {
        if (Feature<FeatureParticles>(FeatureType.Particles) is not { } particles) return;
        particles.SetEffectMinCount(minLimitaitons[0], minLimitaitons[1], minLimitaitons[2]);
        particles.SetEffectMaxCount(maxLimitations[0], maxLimitations[1], maxLimitations[2]);
    }

    /// <summary>
    /// Defines the categories of effects. Each array has one entry per category. The limit for a category is that of
    /// <see cref="SetEffectLimitation"/>, multiplied by the weight of the category.
    /// </summary>
    /// <param name="categories">Ids of the categories.</param>
    /// <param name="actions">What happens when an effect is requested in a category that is full.</param>
    /// <param name="lowWeights">Weights for the limits while the game runs slowly.</param>
    /// <param name="highWeights">Weights for the limits while the game reaches its frame rate.</param>
    public static void InitEffectCategory(int[] categories, EffectCtrlMgr.ActionType[] actions, float[] lowWeights, float[] highWeights) =>
        EffectCtrlMgr.Instance.Init(categories, actions, lowWeights, highWeights);

    /// <summary>Sets when the content system releases unused assets, instances and pools. All times are in seconds.</summary>
    /// <param name="unloadUnusedCount">Number of assets that must have been unloaded before the next garbage collection.</param>
    /// <param name="unloadUnusedTime">Minimum time between two garbage collections.</param>
    /// <param name="unloadAllCache">True when shared pools may destroy all their unused instances, and keep none for later use.</param>
    public static void SetResourceAutoMergeTime(
        float assetUnloadTime, float instanceDestroyTime, float poolDeinitTime,
        int unloadUnusedCount, float unloadUnusedTime, bool unloadAllCache)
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
