namespace Trelm.Foundation;

/// <summary>Detail of the terrain; the world map listens.</summary>
public sealed class FeatureTerrain : IFeature
{
    public override FeatureType type => FeatureType.Terrain;
}
