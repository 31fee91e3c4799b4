namespace Trelm.UI;

/// <summary>Base of the timeline clips of the intro. Each clip belongs to one object of the scene.</summary>
public abstract class IntroClip<T> : PlayableAsset where T : IntroBehaviour, new()
{
    /// <summary>Name of the object, or its path below the timeline player.</summary>
    public string obj = "";

    /// <summary>The behaviour as it is set in the timeline. Each player of the timeline gets a copy.</summary>
    public T np = new();

    public override PlayableBehaviour CreatePlayable(TimelinePlayer graph, GameObject owner)
    {
        np.Obj = graph.Resolve(obj);
        return np.Copy();
    }
}
