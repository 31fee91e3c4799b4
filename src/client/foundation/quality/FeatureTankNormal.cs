namespace Trelm.Foundation;

/// <summary>Quality feature for the surface detail of tanks. <c>FactoryInstanced</c> applies its level.</summary>
public sealed class FeatureTankNormal : IFeature
{
    public override FeatureType type => FeatureType.TankNormal;
}
