namespace Trelm.Foundation;

/// <summary>Quality feature for the resolution of the world. <see cref="DynamicResolutionCtrl"/> applies its level.</summary>
public sealed class FeatureDynamicResolution : IFeature
{
    public override FeatureType type => FeatureType.DynamicResolution;
}
