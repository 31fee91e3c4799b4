namespace Trelm.Engine;

/// <summary>A short film of several tracks, whose clips play at fixed times.</summary>
public sealed class Timeline : EngineObject
{
    public List<TimelineTrack> Tracks = [];

    /// <summary>Duration in seconds, up to the end of the last clip.</summary>
    public float Duration =>
        Tracks.SelectMany(static track => track.Clips).Select(static clip => clip.Start + clip.Length).DefaultIfEmpty().Max();
}
