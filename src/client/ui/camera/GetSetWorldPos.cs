using Trelm.Map;

namespace Trelm.UI;

/// <summary>Lets an area of the campaign take its new colour from where this object is.</summary>
public sealed class GetSetWorldPos : Component
{
    public CampaignAreaComp? areaComp;

    protected override void OnFrame()
    {
        if (!areaComp.IsAlive()) return;
        var place = Transform.Position;
        (areaComp.MatAnimFieldPosX, areaComp.MatAnimFieldPosZ) = (-place.X, -place.Z);
    }
}
