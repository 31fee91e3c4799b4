namespace Trelm.Foundation;

/// <summary>The resolution of the world's picture; <see cref="DynamicResolutionCtrl"/> listens.</summary>
public sealed class FeatureDynamicResolution : IFeature
{
    public override FeatureType type => FeatureType.DynamicResolution;
}
