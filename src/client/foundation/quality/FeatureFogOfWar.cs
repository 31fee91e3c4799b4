namespace Trelm.Foundation;

/// <summary>Detail of the fog of war, which hears of it while there is one.</summary>
public sealed class FeatureFogOfWar : IFeature
{
    public override FeatureType type => FeatureType.FogOfWar;
}
