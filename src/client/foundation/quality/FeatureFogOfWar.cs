using Trelm.Map;

namespace Trelm.Foundation;

/// <summary>Detail of the fog of war.</summary>
public sealed class FeatureFogOfWar : IFeature
{
    public override FeatureType type => FeatureType.FogOfWar;

    public override void OnLevelToggled(FeatureLevel lv, bool force)
    {
        base.OnLevelToggled(lv, force);
        // the fog comes with the map: what was made here would take its place
        QualityCtrlMgr.UpdateMatByFeatureLevel(FogOfWarManager.Existing?.fowCombineMat, level);
    }
}
