namespace Trelm.Engine;

/// <summary>Calls the callbacks of components at the right time, from OnCreated to OnDestroyed.</summary>
static class Lifecycle
{
    static readonly CallList<FrameCall> frameCalls = new();
    static readonly CallList<LateCall> lateCalls = new();
    static readonly CallList<FixedCall> fixedCalls = new();
    static readonly CallList<GuiCall> guiCalls = new();

    /// <summary>Components that have been enabled, but whose OnStarted has not been called yet.</summary>
    static readonly Queue<Component> unstarted = new();

    /// <summary>
    /// Adds the callbacks to the phases of a frame. In each of these phases, new components get OnStarted before any other callback.
    /// </summary>
    static Lifecycle()
    {
        GameLoop.Add(FramePhase.Update, static () =>
        {
            StartComponents();
            frameCalls.Run();
        });
        GameLoop.Add(FramePhase.FixedStep, static () =>
        {
            StartComponents();
            fixedCalls.Run();
        });
        GameLoop.Add(FramePhase.LateUpdate, static () =>
        {
            StartComponents();
            lateCalls.Run();
        });
    }

    /// <summary>Calls OnGui of all components, to draw the GUI of developer tools.</summary>
    public static void RunGui() => guiCalls.Run();

    /// <summary>
    /// Called when a component may have to start or stop running, because it or its object was switched on or off. Runs the callbacks that
    /// follow: OnCreated when its object is active for the first time, then OnEnabled or OnDisabled.
    /// </summary>
    public static void Refresh(Component component)
    {
        if (component.isEnding) return;
        var isObjectActive = component.Object.ActiveInHierarchy;
        if (isObjectActive && !component.isCreated)
        {
            component.isCreated = true;
            Guard(component, static component => component.OnCreated());
            // OnCreated may have deactivated the object, disabled the component or destroyed it.
            if (component.isEnding) return;
            isObjectActive = component.Object.ActiveInHierarchy;
        }
        var shouldRun = isObjectActive && component.Enabled;
        if (shouldRun == component.live) return;
        component.live = shouldRun;
        if (shouldRun) Enable(component);
        else Disable(component);
    }

    /// <summary>Runs the last callbacks of a component and marks it as destroyed.</summary>
    public static void Destroy(Component component)
    {
        // The callbacks below may destroy the component again, so ignore the second call.
        if (component.isEnding) return;
        component.isEnding = true;
        if (component.live)
        {
            component.live = false;
            Disable(component);
        }
        component.StopRoutines();
        if (component.isCreated) Guard(component, static component => component.OnDestroyed());
        Guard(component, static component => component.MarkDestroyed());
    }

    /// <summary>
    /// Adds a component to the lists of the callbacks that it overrides, and calls OnEnabled. OnStarted follows later in the frame.
    /// </summary>
    static void Enable(Component component)
    {
        var type = component.type;
        if (type.HasFrame) frameCalls.Add(component);
        if (type.HasLateFrame) lateCalls.Add(component);
        if (type.HasFixedStep) fixedCalls.Add(component);
        if (type.HasGui) guiCalls.Add(component);
        if (type.HasStart && !component.isStarted) unstarted.Enqueue(component);
        Guard(component, static component => component.OnEnabled());
    }

    /// <summary>Removes a component from all lists of callbacks, and calls OnDisabled.</summary>
    static void Disable(Component component)
    {
        frameCalls.Remove(component);
        lateCalls.Remove(component);
        fixedCalls.Remove(component);
        guiCalls.Remove(component);
        Guard(component, static component => component.OnDisabled());
    }

    /// <summary>Calls OnStarted of the components that have been enabled since the last call of this method.</summary>
    static void StartComponents()
    {
        while (unstarted.TryDequeue(out var component))
        {
            if (!component.live || component.isStarted) continue;
            component.isStarted = true;
            Guard(component, static component => component.OnStarted());
        }
    }

    /// <summary>Runs a callback and logs its exception, so that one component cannot disturb the others.</summary>
    public static void Guard(Component component, Action<Component> callback)
    {
        try { callback(component); }
        catch (Exception exception) { Log.Exception(exception); }
    }

    // Each list of components has a struct of its own. The struct tells the list which callback to run, and in which field a component
    // stores its index in this list.

    struct FrameCall : ICallback
    {
        public static void Call(Component component) => component.OnFrame();
        public static ref int Slot(Component component) => ref component.frameSlot;
    }

    struct LateCall : ICallback
    {
        public static void Call(Component component) => component.OnLateFrame();
        public static ref int Slot(Component component) => ref component.lateSlot;
    }

    struct FixedCall : ICallback
    {
        public static void Call(Component component) => component.OnFixedStep();
        public static ref int Slot(Component component) => ref component.fixedSlot;
    }

    struct GuiCall : ICallback
    {
        public static void Call(Component component) => component.OnGui();
        public static ref int Slot(Component component) => ref component.guiSlot;
    }
}
