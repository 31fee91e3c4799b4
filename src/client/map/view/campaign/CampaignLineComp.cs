namespace Trelm.Map;

/// <summary>A line between two areas of the campaign map.</summary>
[Exposed]
public sealed class CampaignLineComp : Component
{
    /// <summary>Number of the area together with which the scripts hide this line, or -1 if no area was set.</summary>
    public int HideArea = -1;

    [NonSerialized] public MeshRenderer? render;
    [NonSerialized] public Animation? lineAnim;
}
