namespace Trelm.Engine;

/// <summary>A piece of behaviour on a game object. Callbacks run only while the component is enabled on an active object.</summary>
public abstract class Component : EngineObject
{
    internal readonly ComponentType type;

    /// <summary>True from the call of OnCreated on.</summary>
    internal bool isCreated;

    /// <summary>True from the call of OnStarted on.</summary>
    internal bool isStarted;

    /// <summary>The value of <see cref="IsLive"/>.</summary>
    internal bool live;

    /// <summary>True as soon as the destruction of the component begins.</summary>
    internal bool isEnding;

    /// <summary>
    /// Index of the component in each list of callbacks, or -1 when it is not in the list. Used by <see cref="Lifecycle"/>.
    /// </summary>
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

    /// <summary>The component's own switch. Callbacks run only while the object is active as well, see <see cref="IsLive"/>.</summary>
    public bool Enabled
    {
        get => enabled;
        set
        {
            if (enabled == value) return;
            enabled = value;
            // A component that is not created yet may still be in preparation, so the switch takes effect when it is created.
            if (isCreated) Lifecycle.Refresh(this);
        }
    }

    /// <summary>True while the component is enabled and its object is active.</summary>
    public bool IsLive => live;

    public T? Get<T>() where T : class => Object.Get<T>();

    /// <summary>Runs steps that are spread over several frames. They end with the component, or when its object becomes inactive.</summary>
    public Routine Run(IEnumerator<Wait> steps)
    {
        var canContinue = Object.ActiveInHierarchy && !isEnding;
        if (!canContinue) Log.Error($"A routine was started on the inactive object '{Name}': it runs its first step only.");
        var routine = new Routine(steps);
        routines ??= [];
        routines.RemoveAll(static old => old.IsDone);
        // Add the routine before its first step, because that step may call StopRoutines.
        routines.Add(routine);
        routine.Begin();
        if (!canContinue) routine.Stop();
        return routine;
    }

    public void StopRoutines()
    {
        if (routines is null) return;
        foreach (var routine in routines) routine.Stop();
        routines.Clear();
    }

    /// <summary>
    /// Calls the action once after some seconds of game time, even if the object is inactive then. With 0 seconds it is called later in the
    /// same frame or in the next one, never at once.
    /// </summary>
    public void After(float seconds, Action action) => DelayedCalls.Add(this, seconds, action);

    public void CancelDelayed() => DelayedCalls.Cancel(this);

    /// <summary>Called once, when the object is active for the first time.</summary>
    protected internal virtual void OnCreated() { }
    protected internal virtual void OnEnabled() { }
    /// <summary>Called once, before the first OnFrame, OnFixedStep or OnLateFrame of the component.</summary>
    protected internal virtual void OnStarted() { }
    protected internal virtual void OnFrame() { }
    protected internal virtual void OnLateFrame() { }
    protected internal virtual void OnFixedStep() { }
    /// <summary>Called to draw the GUI of developer tools.</summary>
    protected internal virtual void OnGui() { }
    protected internal virtual void OnDisabled() { }
    /// <summary>Called when the object, or one of its parents, got another parent.</summary>
    protected internal virtual void OnParentChanged() { }
    /// <summary>Called when the component is destroyed, if OnCreated was called before.</summary>
    protected internal virtual void OnDestroyed() { }
    protected internal virtual void OnAppQuit() { }
    protected internal virtual void OnAppPause(bool paused) { }
    protected internal virtual void OnAppFocus(bool focused) { }

    internal override void DestroySelf()
    {
        if (this is Transform) throw new InvalidOperationException("A transform lives and dies with its object.");
        Lifecycle.Destroy(this);
        Object.Detach(this);
    }
}
