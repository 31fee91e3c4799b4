namespace Trelm.Engine;

/// <summary>Does the work of one clip in a timeline, such as moving an object, while the timeline plays.</summary>
public abstract class PlayableBehaviour
{
    /// <summary>Called when the timeline starts, even if the clip begins later.</summary>
    public virtual void OnGraphStart() { }
    /// <summary>Called when the timeline stops.</summary>
    public virtual void OnGraphStop() { }

    /// <summary>Called when the clip begins.</summary>
    public virtual void OnBehaviourPlay() { }

    /// <summary>Called when the clip ends, or when the timeline is stopped during the clip.</summary>
    public virtual void OnBehaviourPause() { }

    /// <summary>Called in every frame while the clip plays.</summary>
    public virtual void PrepareFrame() { }

    /// <summary>Returns a copy of this behaviour with the same field values.</summary>
    public PlayableBehaviour Copy() => (PlayableBehaviour)MemberwiseClone();
}
