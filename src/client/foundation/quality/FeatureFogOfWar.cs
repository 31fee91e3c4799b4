using Trelm.Map;

namespace Trelm.Foundation;

/// <summary>Detail of the fog of war.</summary>
public sealed class FeatureFogOfWar : IFeature
{
    public override FeatureType type => FeatureType.FogOfWar;

    public override void OnLevelToggled(FeatureLevel lv, bool force)
    {
        base.OnLevelToggled(lv, force);
        QualityCtrlMgr.UpdateMatByFeatureLevel(FogOfWarManager.Instance?.fowCombineMat, level);
    }
}
