namespace Trelm.Foundation;

/// <summary>Quality feature that decides how long unused assets and pooled objects are kept.</summary>
public sealed class FeatureAsset : IFeature
{
    LevelTable<float> unloadIntervals = new(low: 15f, middle: 30f, high: 45f, off: 15f);

    /// <summary>Called with the <see cref="unloadInterval"/> in seconds each time that a quality level is applied.</summary>
    public static Action<float>? IntervalChanged { get; set; }

    public override FeatureType type => FeatureType.Asset;

    /// <summary>Time after which unused assets and pooled objects are destroyed, in seconds.</summary>
    public float unloadInterval => unloadIntervals[level];

    /// <summary>Sets the <see cref="unloadInterval"/> of each quality level, and applies that of the current level at once.</summary>
    public void SetUnloadInterval(float low, float middle, float high)
    {
        unloadIntervals.Set(low, middle, high);
        ToggleFeature(level, force: true);
    }

    public override void OnLevelToggled(FeatureLevel lv, bool force)
    {
        base.OnLevelToggled(lv, force);
        IntervalChanged?.Invoke(unloadInterval);
    }
}
