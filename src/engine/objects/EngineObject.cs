namespace Trelm.Engine;

/// <summary>Everything that the engine creates and destroys by hand. A destroyed one equals null everywhere, yet keeps its hash.</summary>
public abstract class EngineObject
{
    static readonly List<(EngineObject Object, float Due)> doomed = [];
    static int lastId;

    /// <summary>The copy made of this object while its template is being copied.</summary>
    internal EngineObject? copy;

    static EngineObject() => GameLoop.Add(FramePhase.Destroy, DestroyDue);

    protected EngineObject() => MainThread.Check(GetType().Name);

    /// <summary>Unique for the run.</summary>
    public int Id { get; } = Interlocked.Increment(ref lastId);

    public string Name { get; set; } = "";

    internal bool IsDestroyed { get; private set; }

    /// <summary>Destroys at the end of the frame, or after some seconds of game time.</summary>
    public static void Destroy(EngineObject? target, float delay = 0f)
    {
        MainThread.Check();
        if (target != null) doomed.Add((target, delay > 0f ? Clock.GameTime + delay : float.NegativeInfinity));
    }

    public static void DestroyNow(EngineObject? target)
    {
        MainThread.Check();
        if (target != null) target.DestroySelf();
    }

    /// <summary>Lets go of what the object holds; called once.</summary>
    protected virtual void OnRelease() { }

    internal virtual void DestroySelf() => MarkDestroyed();

    internal void MarkDestroyed()
    {
        if (IsDestroyed) return;
        IsDestroyed = true;
        OnRelease();
    }

    static void DestroyDue()
    {
        var kept = 0;
        for (var i = 0; i < doomed.Count; i++)
        {
            var (target, due) = doomed[i];
            if (due > Clock.GameTime)
            {
                doomed[kept++] = doomed[i];
                continue;
            }
            // one that refuses must not keep the others alive
            try { DestroyNow(target); }
            catch (Exception exception) { Log.Exception(exception); }
        }
        doomed.RemoveRange(kept, doomed.Count - kept);
    }

    public static bool operator ==(EngineObject? a, EngineObject? b) =>
        ReferenceEquals(a, b) || a is not { IsDestroyed: false } && b is not { IsDestroyed: false };

    public static bool operator !=(EngineObject? a, EngineObject? b) => !(a == b);

    public sealed override bool Equals(object? other) => ReferenceEquals(this, other);
    public sealed override int GetHashCode() => Id;
    public override string ToString() => $"{Name} ({GetType().Name})";
}
