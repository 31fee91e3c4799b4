namespace Trelm.Foundation;

/// <summary>The quality features and their levels, which the players choose in the settings.</summary>
public sealed class QualityCtrlMgr : SingletonT<QualityCtrlMgr>
{
    // walked in the order of registration
    readonly OrderedDictionary<FeatureType, IFeature> features = [];

    public QualityCtrlMgr()
    {
        RegistFeature<FeatureTerrain>(FeatureLevel.High);
        RegistFeature<FeatureWater>(FeatureLevel.High);
        RegistFeature<FeatureFogOfWar>(FeatureLevel.High);
        RegistFeature<FeatureShadow>(FeatureLevel.High);
        RegistFeature<FeatureTexture>(FeatureLevel.High);
        RegistFeature<FeatureDynamicResolution>(FeatureLevel.High);
        RegistFeature<FeatureParticles>(FeatureLevel.High);
        RegistFeature<FeatureFPS>(FeatureLevel.Middle);
        RegistFeature<FeatureTankNormal>(FeatureLevel.High);
        RegistFeature<FeatureAsset>(FeatureLevel.High);
    }

    /// <summary>Adds a feature at a level that is not applied yet.</summary>
    public void RegistFeature<T>(FeatureLevel defLv) where T : IFeature, new()
    {
        T feature = new() { level = defLv };
        features[feature.type] = feature;
    }

    /// <summary>Null where that type has no feature, or one of another class.</summary>
    public T? GetFeature<T>(FeatureType type) where T : IFeature => features.GetValueOrDefault(type) as T;

    public FeatureLevel GetFeatureLevel(FeatureType type) => features.GetValueOrDefault(type)?.level ?? FeatureLevel.Off;

    public void SetFeatureLevel(FeatureType type, FeatureLevel level) => features.GetValueOrDefault(type)?.ToggleFeature(level, false);

    /// <summary>Applies the current level again: for a listener that has just registered.</summary>
    public void RefreshFeature(FeatureType type)
    {
        if (features.TryGetValue(type, out var feature)) feature.ToggleFeature(feature.level, true);
    }

    /// <summary>Sets the feature's listener in place of an earlier one.</summary>
    public void RegistChangeEvent(FeatureType type, Action<FeatureLevel>? listener)
    {
        if (features.TryGetValue(type, out var feature)) feature.onLevelChanged = listener;
    }

    public void ToggleLevels(FeatureLevel lv)
    {
        foreach (var feature in features.Values) feature.ToggleFeature(lv, false);
    }

    /// <summary>Takes every level from the player's settings.</summary>
    public void ToggleFeatureFromSettings()
    {
        foreach (var type in Enum.GetValues<FeatureType>()) ToggleFeatureFromSetting(type);
    }

    /// <summary>High where nothing is stored; a level that does not exist counts as the nearest that does.</summary>
    public void ToggleFeatureFromSetting(FeatureType type) =>
        SetFeatureLevel(type, (FeatureLevel)Math.Clamp(KeyValueStore.GetInt(type.ToString(), (int)FeatureLevel.High), (int)FeatureLevel.Off, (int)FeatureLevel.High));

    /// <summary>Switches a material's detail; Off looks like Low.</summary>
    public static void UpdateMatByFeatureLevel(Material? material, FeatureLevel lv)
    {
        if (material == null) return;
        material.SetKeyword("LOD_HIGH", lv == FeatureLevel.High);
        material.SetKeyword("LOD_MID", lv == FeatureLevel.Middle);
        material.SetKeyword("LOD_LOW", lv is FeatureLevel.Low or FeatureLevel.Off);
    }
}
