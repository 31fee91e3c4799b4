namespace Trelm.Engine;

/// <summary>One clip of a timeline. It plays its asset from a start time on for a certain length, both in seconds.</summary>
public sealed class TimelineClip
{
    public float Start;
    public float Length = 1f;
    public PlayableAsset? Asset;
}
