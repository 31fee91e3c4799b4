namespace Trelm.Engine;

/// <summary>Something to play from one moment on, for some seconds.</summary>
public sealed class TimelineClip
{
    public float Start;
    public float Length = 1f;
    public PlayableAsset? Asset;
}
