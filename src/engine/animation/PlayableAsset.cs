namespace Trelm.Engine;

/// <summary>What a clip of a timeline plays, as content.</summary>
public abstract class PlayableAsset : EngineObject
{
    /// <summary>Makes what acts for one run of the timeline.</summary>
    /// <param name="graph">Knows the objects that the asset names.</param>
    /// <param name="owner">The object that plays the timeline.</param>
    public abstract PlayableBehaviour CreatePlayable(TimelinePlayer graph, GameObject owner);
}
