namespace Trelm.Engine;

/// <summary>A piece of behaviour on a game object. Callbacks run only while the component is enabled on an active object.</summary>
public abstract class Component : EngineObject
{
    internal readonly ComponentType type;
    internal bool created, started, live, ending;
    internal int frameSlot = -1, lateSlot = -1, fixedSlot = -1, guiSlot = -1;
    List<Routine>? routines;
    bool enabled = true;

    protected Component() => type = ComponentType.Of(GetType());

    /// <summary>The object this component sits on; set before any callback.</summary>
    public GameObject Object { get; internal set; } = null!;

    public Transform Transform => Object.Transform;

    public new string Name
    {
        get => Object.Name;
        set => Object.Name = value;
    }

    /// <summary>Its own switch; what runs also depends on the object being active.</summary>
    public bool Enabled
    {
        get => enabled;
        set
        {
            if (enabled == value) return;
            enabled = value;
            // before its creation it may still be in the hands of whoever sets it up
            if (created) Lifecycle.Refresh(this);
        }
    }

    /// <summary>Enabled, and on an active object.</summary>
    public bool IsLive => live;

    public T? Get<T>() where T : class => Object.Get<T>();

    /// <summary>Runs steps over several frames; they end with this component or when its object is deactivated.</summary>
    public Routine Run(IEnumerator<Wait> steps)
    {
        var mayGoOn = Object.ActiveInHierarchy && !ending;
        if (!mayGoOn) Log.Error($"A routine was started on the inactive object '{Name}': it runs its first step only.");
        var routine = new Routine(steps);
        routines ??= [];
        routines.RemoveAll(static old => old.IsDone);
        // before the first step, which may end the routines of this component
        routines.Add(routine);
        routine.Begin();
        if (!mayGoOn) routine.Stop();
        return routine;
    }

    public void StopRoutines()
    {
        if (routines is null) return;
        foreach (var routine in routines) routine.Stop();
        routines.Clear();
    }

    /// <summary>Calls once after some seconds of game time, never inside this call, also while the object is inactive.</summary>
    public void After(float seconds, Action action) => DelayedCalls.Add(this, seconds, action);

    public void CancelDelayed() => DelayedCalls.Cancel(this);

    /// <summary>Once, the first moment the object is active.</summary>
    protected internal virtual void OnCreated() { }
    protected internal virtual void OnEnabled() { }
    /// <summary>Once, before the first update.</summary>
    protected internal virtual void OnStarted() { }
    protected internal virtual void OnFrame() { }
    protected internal virtual void OnLateFrame() { }
    protected internal virtual void OnFixedStep() { }
    /// <summary>Draws the immediate GUI of tools.</summary>
    protected internal virtual void OnGui() { }
    protected internal virtual void OnDisabled() { }
    /// <summary>The object, or one above it, has moved under another parent.</summary>
    protected internal virtual void OnParentChanged() { }
    /// <summary>Only for a component that was created.</summary>
    protected internal virtual void OnDestroyed() { }
    protected internal virtual void OnAppQuit() { }
    protected internal virtual void OnAppPause(bool paused) { }
    protected internal virtual void OnAppFocus(bool focused) { }

    internal override void DestroySelf()
    {
        if (this is Transform) throw new InvalidOperationException("A transform lives and dies with its object.");
        Lifecycle.Destroy(this);
        Object.Forget(this);
    }
}
