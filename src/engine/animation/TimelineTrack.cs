namespace Trelm.Engine;

/// <summary>A named group of clips. The name has no effect, but helps the designer of the timeline.</summary>
public sealed class TimelineTrack
{
    public string Name = "";
    public List<TimelineClip> Clips = [];
}
