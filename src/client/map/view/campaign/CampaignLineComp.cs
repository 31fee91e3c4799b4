namespace Trelm.Map;

/// <summary>A line between two areas of the campaign.</summary>
[Exposed]
public sealed class CampaignLineComp : Component
{
    /// <summary>The scripts hide the line together with this area.</summary>
    public int HideArea = -1;

    [NonSerialized] public MeshRenderer? render;
    [NonSerialized] public Animation? lineAnim;
}
