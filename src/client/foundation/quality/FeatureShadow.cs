namespace Trelm.Foundation;

/// <summary>Quality feature for the distance up to which shadows are drawn. <c>FastShadowManager</c> reads the distance.</summary>
public sealed class FeatureShadow : IFeature
{
    LevelTable<float> cullingDistances = new(low: 70f, middle: 100f, high: 150f, off: 0f);

    public override FeatureType type => FeatureType.Shadow;
    public float cullingDistance => cullingDistances[level];

    /// <summary>Sets the value of each level, and applies that of the current level at once.</summary>
    public void SetCullingDistance(float low, float middle, float high)
    {
        cullingDistances.Set(low, middle, high);
        ToggleFeature(level, force: true);
    }
}
