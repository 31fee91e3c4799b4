namespace Trelm.Engine;

/// <summary>Acts for one clip while its timeline runs.</summary>
public abstract class PlayableBehaviour
{
    /// <summary>The timeline begins, whenever the clip does.</summary>
    public virtual void OnGraphStart() { }
    public virtual void OnGraphStop() { }

    /// <summary>The clip begins.</summary>
    public virtual void OnBehaviourPlay() { }

    /// <summary>The clip ends, or its timeline is stopped within it.</summary>
    public virtual void OnBehaviourPause() { }

    /// <summary>In each frame of the clip.</summary>
    public virtual void PrepareFrame() { }

    /// <summary>One that starts from the values of this one.</summary>
    public PlayableBehaviour Copy() => (PlayableBehaviour)MemberwiseClone();
}
