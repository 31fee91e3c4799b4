using Trelm.Map;

namespace Trelm.UI;

/// <summary>Makes the position of this object the point from which a new colour spreads over an area of the campaign.</summary>
public sealed class GetSetWorldPos : Component
{
    public CampaignAreaComp? areaComp;

    protected override void OnFrame()
    {
        if (!areaComp.IsAlive()) return;
        // The shader of the area expects the negated position.
        var position = Transform.Position;
        areaComp.MatAnimFieldPosX = -position.X;
        areaComp.MatAnimFieldPosZ = -position.Z;
    }
}
