namespace Trelm.Engine;

/// <summary>A short film: what its clips play, and when.</summary>
public sealed class Timeline : EngineObject
{
    public List<TimelineTrack> Tracks = [];

    /// <summary>In seconds, to the end of the last clip.</summary>
    public float Duration => Tracks.SelectMany(static track => track.Clips).Select(static clip => clip.Start + clip.Length).DefaultIfEmpty().Max();
}
