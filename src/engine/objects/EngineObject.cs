namespace Trelm.Engine;

/// <summary>
/// The base of all objects that live until they are destroyed by a call. A destroyed object equals null, but keeps its hash, so that
/// dictionaries still find it.
/// </summary>
public abstract class EngineObject
{
    /// <summary>The objects that will be destroyed, with the game time at which this is due.</summary>
    static readonly List<(EngineObject Object, float Due)> toDestroy = [];

    static int lastId;

    /// <summary>The copy of this object, only set while the tree that contains the object is being copied.</summary>
    internal EngineObject? copy;

    static EngineObject() => GameLoop.Add(FramePhase.Destroy, DestroyDue);

    protected EngineObject() => MainThread.Check(GetType().Name);

    /// <summary>A number that no other object has until the program ends.</summary>
    public int Id { get; } = Interlocked.Increment(ref lastId);

    public string Name { get; set; } = "";

    internal bool IsDestroyed { get; private set; }

    /// <summary>Destroys an object at the end of the frame, or after some seconds of game time.</summary>
    public static void Destroy(EngineObject? target, float delay = 0f)
    {
        MainThread.Check();
        if (target == null) return;
        var due = delay > 0f ? Clock.GameTime + delay : float.NegativeInfinity;
        toDestroy.Add((target, due));
    }

    public static void DestroyNow(EngineObject? target)
    {
        MainThread.Check();
        if (target != null) target.DestroySelf();
    }

    /// <summary>Called once when the object is destroyed, to release its resources.</summary>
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
        // Objects that are not due yet move up to the start of the list. The list may grow during the loop.
        var keptCount = 0;
        for (var i = 0; i < toDestroy.Count; i++)
        {
            var (target, due) = toDestroy[i];
            if (due > Clock.GameTime)
            {
                toDestroy[keptCount++] = toDestroy[i];
                continue;
            }
            // Catch the exceptions of one object, so that the others are still destroyed.
            try { DestroyNow(target); }
            catch (Exception exception) { Log.Exception(exception); }
        }
        toDestroy.RemoveRange(keptCount, toDestroy.Count - keptCount);
    }

    public static bool operator ==(EngineObject? a, EngineObject? b)
    {
        if (ReferenceEquals(a, b)) return true;
        // Two different references are equal only if each of them is null or a destroyed object.
        return a is not { IsDestroyed: false } && b is not { IsDestroyed: false };
    }

    public static bool operator !=(EngineObject? a, EngineObject? b) => !(a == b);

    public sealed override bool Equals(object? other) => ReferenceEquals(this, other);
    public sealed override int GetHashCode() => Id;
    public override string ToString() => $"{Name} ({GetType().Name})";
}
