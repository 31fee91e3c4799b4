namespace Trelm.Engine;

/// <summary>Clips that belong together, as their designer sees them.</summary>
public sealed class TimelineTrack
{
    public string Name = "";
    public List<TimelineClip> Clips = [];
}
