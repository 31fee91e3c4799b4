namespace Trelm.Engine;

/// <summary>A sequence of actions in the scene, such as a short film. It consists of clips that start at fixed times.</summary>
public sealed class Timeline : EngineObject
{
    public List<TimelineTrack> Tracks = [];

    /// <summary>Duration in seconds, up to the end of the last clip.</summary>
    public float Duration =>
        Tracks.SelectMany(static track => track.Clips).Select(static clip => clip.Start + clip.Length).DefaultIfEmpty().Max();
}
