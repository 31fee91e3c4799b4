namespace Trelm.Engine;

/// <summary>A piece of behaviour on a game object. Callbacks run only while the component is enabled on an active object.</summary>
public abstract class Component : EngineObject
{
    internal readonly ComponentType type;

    /// <summary>True as soon as OnCreated is called.</summary>
    internal bool isCreated;

    /// <summary>True as soon as OnStarted is called.</summary>
    internal bool isStarted;

    /// <summary>The value of <see cref="IsLive"/>.</summary>
    internal bool live;

    /// <summary>True as soon as the destruction of the component begins.</summary>
    internal bool isEnding;

    /// <summary>
    /// The component's index in each <see cref="CallList{T}"/> of <see cref="Lifecycle"/>, or -1 if that list does not contain it. There is
    /// one list for each of OnFrame, OnLateFrame, OnFixedStep and OnGui.
    /// </summary>
    internal int frameSlot = -1, lateSlot = -1, fixedSlot = -1, guiSlot = -1;

    List<Routine>? routines;
    bool enabled = true;

    protected Component() => type = ComponentType.Of(GetType());

    /// <summary>The game object that this component belongs to. Set before the first callback.</summary>
    public GameObject Object { get; internal set; } = null!;

    public Transform Transform => Object.Transform;

    /// <summary>The name of the game object. Components have no name of their own.</summary>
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
            // Before OnCreated was called, no callback may run yet. The new value takes effect together with OnCreated.
            if (isCreated) Lifecycle.Refresh(this);
        }
    }

    /// <summary>True while the component is enabled and its object is active.</summary>
    public bool IsLive => live;

    /// <inheritdoc cref="GameObject.Get{T}"/>
    public T? Get<T>() where T : class => Object.Get<T>();

    /// <summary>
    /// Starts a routine: steps that are spread over several frames. The routine stops when the component is destroyed or its object becomes
    /// inactive.
    /// </summary>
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

    /// <summary>Stops all routines that were started on this component.</summary>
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

    /// <summary>Cancels all calls that <see cref="After"/> has delayed for this component.</summary>
    public void CancelDelayed() => DelayedCalls.Cancel(this);

    /// <summary>Called once, when the object is active for the first time.</summary>
    protected internal virtual void OnCreated() { }
    /// <summary>Called whenever the component becomes live: it is enabled, and its object is active.</summary>
    protected internal virtual void OnEnabled() { }
    /// <summary>Called once, before the first OnFrame, OnFixedStep or OnLateFrame of the component.</summary>
    protected internal virtual void OnStarted() { }
    /// <summary>Called in every frame.</summary>
    protected internal virtual void OnFrame() { }
    /// <summary>Called in every frame after OnFrame of all components and after the animations.</summary>
    protected internal virtual void OnLateFrame() { }
    /// <summary>Called at fixed intervals of game time: in some frames several times, in others not at all.</summary>
    protected internal virtual void OnFixedStep() { }
    /// <summary>Called to draw the GUI of developer tools.</summary>
    protected internal virtual void OnGui() { }
    /// <summary>Called whenever the component is no longer live, also before it is destroyed.</summary>
    protected internal virtual void OnDisabled() { }
    /// <summary>Called when the object, or one of its parents, got another parent.</summary>
    protected internal virtual void OnParentChanged() { }
    /// <summary>Called when the component is destroyed, if OnCreated was called before.</summary>
    protected internal virtual void OnDestroyed() { }
    /// <summary>Called when the program ends, while all objects still exist.</summary>
    protected internal virtual void OnAppQuit() { }
    /// <summary>Called when the game pauses because its window has lost the focus, and when it continues.</summary>
    protected internal virtual void OnAppPause(bool paused) { }
    /// <summary>Called when the window gets or loses the focus.</summary>
    protected internal virtual void OnAppFocus(bool focused) { }

    internal override void DestroySelf()
    {
        if (this is Transform)
            throw new InvalidOperationException($"The transform of '{Name}' cannot be destroyed alone. Destroy its game object instead.");
        Lifecycle.Destroy(this);
        Object.Detach(this);
    }
}
