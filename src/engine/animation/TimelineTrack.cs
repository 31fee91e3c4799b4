namespace Trelm.Engine;

/// <summary>A named group of clips, for the designer of the timeline.</summary>
public sealed class TimelineTrack
{
    public string Name = "";
    public List<TimelineClip> Clips = [];
}
