namespace Trelm.Engine;

/// <summary>Calls the callbacks of components at the right time, from OnCreated to OnDestroyed.</summary>
static class Lifecycle
{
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

    static readonly CallList<FrameCall> frame = new();
    static readonly CallList<LateCall> late = new();
    static readonly CallList<FixedCall> fixedSteps = new();
    static readonly CallList<GuiCall> gui = new();
    static readonly Queue<Component> unstarted = new();

    static Lifecycle()
    {
        GameLoop.Add(FramePhase.Update, static () => { Start(); frame.Run(); });
        GameLoop.Add(FramePhase.FixedStep, static () => { Start(); fixedSteps.Run(); });
        GameLoop.Add(FramePhase.LateUpdate, static () => { Start(); late.Run(); });
    }

    /// <summary>Calls OnGui of all components. The part of the engine that draws this GUI calls it.</summary>
    public static void RunGui() => gui.Run();

    /// <summary>
    /// Compares whether a component should run, according to its own switch and its object, with whether it does. Runs the callbacks for
    /// the change, if any.
    /// </summary>
    public static void Refresh(Component component)
    {
        if (component.ending) return;
        var active = component.Object.ActiveInHierarchy;
        if (active && !component.created)
        {
            component.created = true;
            Guard(component, static c => c.OnCreated());
            // OnCreated may have deactivated the object, disabled the component or destroyed it.
            if (component.ending) return;
            active = component.Object.ActiveInHierarchy;
        }
        var live = active && component.Enabled;
        if (live == component.live) return;
        component.live = live;
        if (live) Join(component);
        else Leave(component);
    }

    public static void Destroy(Component component)
    {
        // The callbacks below may try to destroy the component again.
        if (component.ending) return;
        component.ending = true;
        if (component.live)
        {
            component.live = false;
            Leave(component);
        }
        component.StopRoutines();
        if (component.created) Guard(component, static c => c.OnDestroyed());
        component.MarkDestroyed();
    }

    static void Join(Component component)
    {
        var type = component.type;
        if (type.HasFrame) frame.Add(component);
        if (type.HasLateFrame) late.Add(component);
        if (type.HasFixedStep) fixedSteps.Add(component);
        if (type.HasGui) gui.Add(component);
        if (type.HasStart && !component.started) unstarted.Enqueue(component);
        Guard(component, static c => c.OnEnabled());
    }

    static void Leave(Component component)
    {
        frame.Remove(component);
        late.Remove(component);
        fixedSteps.Remove(component);
        gui.Remove(component);
        Guard(component, static c => c.OnDisabled());
    }

    static void Start()
    {
        while (unstarted.TryDequeue(out var component))
        {
            if (!component.live || component.started) continue;
            component.started = true;
            Guard(component, static c => c.OnStarted());
        }
    }

    /// <summary>Runs a callback and logs its exception, so that one component cannot disturb the others.</summary>
    public static void Guard(Component component, Action<Component> callback)
    {
        try { callback(component); }
        catch (Exception exception) { Log.Exception(exception); }
    }
}
