namespace Trelm.Foundation;

/// <summary>Quality feature for the detail of the water. <c>World2D</c> applies its level.</summary>
public sealed class FeatureWater : IFeature
{
    public override FeatureType type => FeatureType.Water;
}
