namespace Trelm.Foundation;

/// <summary>Surface detail of tanks; who draws them reads the level.</summary>
public sealed class FeatureTankNormal : IFeature
{
    public override FeatureType type => FeatureType.TankNormal;
}
