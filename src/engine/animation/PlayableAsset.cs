namespace Trelm.Engine;

/// <summary>The content of a timeline clip: an asset that describes what the clip does.</summary>
public abstract class PlayableAsset : EngineObject
{
    /// <summary>Creates the behaviour that does the work of the clip in one run of the timeline.</summary>
    /// <param name="graph">The player that runs the timeline. It finds the objects that the asset names.</param>
    /// <param name="owner">The object that plays the timeline.</param>
    public abstract PlayableBehaviour CreatePlayable(TimelinePlayer graph, GameObject owner);
}
