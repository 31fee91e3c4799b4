namespace Trelm.UI;

/// <summary>A clip of the intro that concerns one object of the scene.</summary>
public abstract class IntroClip<T> : PlayableAsset where T : IntroBehaviour, new()
{
    /// <summary>The object's name, or its path below the player of the timeline.</summary>
    public string obj = "";
    public T np = new();

    public override PlayableBehaviour CreatePlayable(TimelinePlayer graph, GameObject owner)
    {
        np.Obj = graph.Resolve(obj);
        return np.Copy();
    }
}
