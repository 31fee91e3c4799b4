namespace Trelm.Foundation;

/// <summary>Base of the features whose quality can be set. A feature applies its quality level and informs one listener.</summary>
public abstract class IFeature
{
    public abstract FeatureType type { get; }
    public FeatureLevel level { get; set; }

    /// <summary>Called each time that a level is set, even if it is the same as before.</summary>
    public Action<FeatureLevel>? onLevelChanged { get; set; }

    /// <summary>Applies a quality level and informs the listener.</summary>
    /// <param name="force">
    /// Also applies the level in features that otherwise accept only the first one, such as <see cref="FeatureTexture"/>.
    /// </param>
    public void ToggleFeature(FeatureLevel lv, bool force)
    {
        OnLevelToggled(lv, force);
        onLevelChanged?.Invoke(level);
    }

    /// <summary>Applies the level. Derived classes add their own effects.</summary>
    public virtual void OnLevelToggled(FeatureLevel lv, bool force) => level = lv;
}
