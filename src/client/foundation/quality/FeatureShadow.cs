namespace Trelm.Foundation;

/// <summary>Quality feature for the distance up to which shadows are drawn. <c>FastShadowManager</c> reads the distance.</summary>
public sealed class FeatureShadow : IFeature
{
    LevelTable<float> cullingDistances = new(70f, 100f, 150f, off: 0f);

    public override FeatureType type => FeatureType.Shadow;
    public float cullingDistance => cullingDistances[level];

    public void SetCullingDistance(float low, float middle, float high)
    {
        cullingDistances.Set(low, middle, high);
        ToggleFeature(level, true);
    }
}
