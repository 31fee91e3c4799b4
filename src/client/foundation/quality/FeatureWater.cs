namespace Trelm.Foundation;

/// <summary>Detail of the water; the world map listens.</summary>
public sealed class FeatureWater : IFeature
{
    public override FeatureType type => FeatureType.Water;
}
