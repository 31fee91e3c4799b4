namespace Trelm.Foundation;

/// <summary>Holds all quality features and their levels. Players choose the levels in the settings.</summary>
public sealed class QualityCtrlMgr : SingletonT<QualityCtrlMgr>
{
    // Ordered, because levels are applied in the order in which the features were registered.
    readonly OrderedDictionary<FeatureType, IFeature> features = [];

    /// <summary>Adds all features with their default levels.</summary>
    public QualityCtrlMgr()
    {
        RegistFeature<FeatureTerrain>(FeatureLevel.High);
        RegistFeature<FeatureWater>(FeatureLevel.High);
        RegistFeature<FeatureFogOfWar>(FeatureLevel.High);
        RegistFeature<FeatureShadow>(FeatureLevel.High);
        RegistFeature<FeatureTexture>(FeatureLevel.High);
        RegistFeature<FeatureDynamicResolution>(FeatureLevel.High);
        RegistFeature<FeatureParticles>(FeatureLevel.High);
        // The level Middle means 30 frames per second, and High means 60.
        RegistFeature<FeatureFPS>(FeatureLevel.Middle);
        RegistFeature<FeatureTankNormal>(FeatureLevel.High);
        RegistFeature<FeatureAsset>(FeatureLevel.High);
    }

    /// <summary>Adds a feature with its default level. The level is stored, but not applied yet.</summary>
    public void RegistFeature<T>(FeatureLevel defLv) where T : IFeature, new()
    {
        T feature = new() { level = defLv };
        features[feature.type] = feature;
    }

    /// <summary>Returns the feature of this type, or null if there is none or it belongs to another class.</summary>
    public T? GetFeature<T>(FeatureType type) where T : IFeature => features.GetValueOrDefault(type) as T;

    public FeatureLevel GetFeatureLevel(FeatureType type) => features.GetValueOrDefault(type)?.level ?? FeatureLevel.Off;

    public void SetFeatureLevel(FeatureType type, FeatureLevel level) =>
        features.GetValueOrDefault(type)?.ToggleFeature(level, force: false);

    /// <summary>Applies the current level again, so that a listener that has just registered receives it.</summary>
    public void RefreshFeature(FeatureType type)
    {
        if (features.TryGetValue(type, out var feature)) feature.ToggleFeature(feature.level, force: true);
    }

    /// <summary>Sets the listener of a feature. It replaces the earlier one, because a feature has only one.</summary>
    public void RegistChangeEvent(FeatureType type, Action<FeatureLevel>? listener)
    {
        if (features.TryGetValue(type, out var feature)) feature.onLevelChanged = listener;
    }

    /// <summary>Sets all features to the same level.</summary>
    public void ToggleLevels(FeatureLevel lv)
    {
        foreach (var feature in features.Values) feature.ToggleFeature(lv, force: false);
    }

    /// <summary>Applies all levels that are stored in the player's settings.</summary>
    public void ToggleFeatureFromSettings()
    {
        foreach (var type in Enum.GetValues<FeatureType>()) ToggleFeatureFromSetting(type);
    }

    /// <summary>
    /// Applies the stored level of one feature. Without a stored level, High is used; an invalid number becomes the nearest valid level.
    /// </summary>
    public void ToggleFeatureFromSetting(FeatureType type)
    {
        var storedLevel = KeyValueStore.GetInt(type.ToString(), (int)FeatureLevel.High);
        var validLevel = Math.Clamp(storedLevel, (int)FeatureLevel.Off, (int)FeatureLevel.High);
        SetFeatureLevel(type, (FeatureLevel)validLevel);
    }

    /// <summary>Selects the shader variant of a material for a quality level. Off uses the same variant as Low.</summary>
    public static void UpdateMatByFeatureLevel(Material? material, FeatureLevel lv)
    {
        if (material == null) return;
        material.SetKeyword("LOD_HIGH", lv == FeatureLevel.High);
        material.SetKeyword("LOD_MID", lv == FeatureLevel.Middle);
        material.SetKeyword("LOD_LOW", lv is FeatureLevel.Low or FeatureLevel.Off);
    }
}
