namespace Trelm.Foundation;

/// <summary>One part of quality: applies its level and tells its one listener.</summary>
public abstract class IFeature
{
    public abstract FeatureType type { get; }
    public FeatureLevel level { get; set; }

    /// <summary>Hears of every toggle, also of one that changed nothing.</summary>
    public Action<FeatureLevel>? onLevelChanged { get; set; }

    /// <param name="force">Applies the level even if it is the current one.</param>
    public void ToggleFeature(FeatureLevel lv, bool force)
    {
        OnLevelToggled(lv, force);
        onLevelChanged?.Invoke(level);
    }

    public virtual void OnLevelToggled(FeatureLevel lv, bool force) => level = lv;
}
