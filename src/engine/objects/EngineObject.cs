namespace Trelm.Engine;

/// <summary>
/// The base of game objects, components and assets: objects that exist until <see cref="Destroy"/> or <see cref="DestroyNow"/> is called
/// for them. A destroyed object equals null, but keeps its hash code, so that dictionaries still find it.
/// </summary>
public abstract class EngineObject
{
    /// <summary>The objects that will be destroyed, with the game time at which this is due.</summary>
    static readonly List<(EngineObject Object, float Due)> toDestroy = [];

    static int lastId;

    /// <summary>The copy of this object. Only set while <see cref="ObjectCopier"/> copies the tree that contains the object.</summary>
    internal EngineObject? copy;

    static EngineObject() => GameLoop.Add(FramePhase.Destroy, DestroyDue);

    protected EngineObject() => MainThread.Check(GetType().Name);

    /// <summary>A number that no other object gets while the program runs.</summary>
    public int Id { get; } = Interlocked.Increment(ref lastId);

    public string Name { get; set; } = "";

    internal bool IsDestroyed { get; private set; }

    /// <summary>Destroys an object at the end of the frame, or after some seconds of game time.</summary>
    public static void Destroy(EngineObject? target, float delay = 0f)
    {
        MainThread.Check();
        if (target == null) return;
        // An object without delay is due in any case at the end of this frame.
        var due = delay > 0f ? Clock.GameTime + delay : float.NegativeInfinity;
        toDestroy.Add((target, due));
    }

    /// <summary>Destroys an object before this call returns.</summary>
    public static void DestroyNow(EngineObject? target)
    {
        MainThread.Check();
        if (target != null) target.DestroySelf();
    }

    /// <summary>Called once when the object is destroyed, to release its resources.</summary>
    protected virtual void OnRelease() { }

    /// <summary>Destroys this object. Types that own other objects override this to destroy them as well.</summary>
    internal virtual void DestroySelf() => MarkDestroyed();

    /// <summary>Makes the object equal null, and releases its resources. Further calls do nothing.</summary>
    internal void MarkDestroyed()
    {
        if (IsDestroyed) return;
        IsDestroyed = true;
        OnRelease();
    }

    /// <summary>Destroys the objects whose time has come. Called at the end of each frame.</summary>
    static void DestroyDue()
    {
        // Objects that are not due yet move to the start of the list. The list may grow during the loop, because objects that are being
        // destroyed may destroy others.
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
