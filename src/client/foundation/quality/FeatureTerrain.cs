namespace Trelm.Foundation;

/// <summary>Quality feature for the detail of the terrain. <c>World2D</c> applies its level.</summary>
public sealed class FeatureTerrain : IFeature
{
    public override FeatureType type => FeatureType.Terrain;
}
