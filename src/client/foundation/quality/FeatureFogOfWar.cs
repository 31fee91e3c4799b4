namespace Trelm.Foundation;

/// <summary>Quality feature for the detail of the fog of war. <c>FogOfWarManager</c> applies its level.</summary>
public sealed class FeatureFogOfWar : IFeature
{
    public override FeatureType type => FeatureType.FogOfWar;
}
