namespace Trelm.Engine;

/// <summary>
/// One action of a timeline, such as the movement of an object. The asset describes the action. It begins at the start time and lasts for
/// the given length, both in seconds.
/// </summary>
public sealed class TimelineClip
{
    public float Start;
    public float Length = 1f;
    public PlayableAsset? Asset;
}
