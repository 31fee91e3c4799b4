namespace Trelm.Battle;

/// <summary>
/// A state machine that chooses which animation clip a figure plays, depending on what the figure does. Soldiers and vehicles have
/// different states. For each of these two kinds, there is one prototype from which all state machines are copied. Unused copies are
/// pooled.
/// </summary>
public sealed partial class AnimationSystem
{
    /// <summary>The state machines of soldiers.</summary>
    static readonly Graph soldiers = new(static prototype => prototype.InitForInfantry());

    /// <summary>The state machines of vehicles and guns.</summary>
    static readonly Graph vehicles = new(static prototype => prototype.InitForVehicle());

    /// <summary>State machines without states, for figures without animation.</summary>
    static readonly Graph empty = new(static _ => { });

    readonly List<AnimationState> _animationStates = new(16);
    Graph graph = null!;
    InstancedCombatUnit _bindedCombatUnit = null!;
    AnimationState? _curAnimationState;

    public InstancedCombatUnit BindUnit => _bindedCombatUnit;

    /// <summary>Takes a state machine from the pool, or creates one, and starts it for a figure in the first state.</summary>
    public static AnimationSystem Create(InstancedCombatUnit unit)
    {
        var graph = GraphOf(unit);
        if (!graph.Unused.TryPop(out var system)) system = graph.Prototype.Copy(graph);
        system.ReBind(unit);
        return system;
    }

    /// <summary>Returns a state machine to its pool.</summary>
    public static void Release(AnimationSystem? system)
    {
        if (system is null) return;
        // Leave the current state, so that what it has started, such as a sound, ends together with this figure.
        system._curAnimationState?.OnExit(system);
        system._curAnimationState = null;
        system.graph.Unused.Push(system);
    }

    /// <summary>
    /// Adapts the state machine to a new model of its figure and restarts the current clip. If the figure has become another kind, such as
    /// a vehicle instead of a soldier, it gets another state machine.
    /// </summary>
    /// <returns>The state machine that the figure has to use from now on.</returns>
    public AnimationSystem Renew()
    {
        if (graph != GraphOf(_bindedCombatUnit))
        {
            Release(this);
            return Create(_bindedCombatUnit);
        }
        foreach (var state in _animationStates) state.ReBind(this);
        _curAnimationState?.Play(this);
        return this;
    }

    /// <summary>
    /// Advances the current state. The figure calls this in each update, before its own state machine sets the parameters. So a change of a
    /// parameter has its effect in the next update.
    /// </summary>
    public void OnUpdate(float dt) => _curAnimationState?.OnUpdate(this, dt);

    /// <summary>Enters the first state again.</summary>
    public void ResetAnimationState()
    {
        if (_animationStates.Count > 0) SetCurAnimationState(_animationStates[0]);
    }

    /// <summary>Leaves the current state and enters another one.</summary>
    public void SetCurAnimationState(AnimationState state)
    {
        _curAnimationState?.OnExit(this);
        _curAnimationState = state;
        state.OnEnter(this);
    }

    public void PlayAnimation(int clip, bool looping, float transitionTime, float speedScale) =>
        _bindedCombatUnit.PlayAnimation(clip, looping, transitionTime, speedScale);

    public void PlayAnimationPercent(int clip, bool looping, float percent, float speedScale) =>
        _bindedCombatUnit.PlayAnimationPercent(clip, looping, percent, speedScale);

    /// <summary>Returns the index of the first state that plays a clip, or 0 when there is none.</summary>
    public int GetAnimationStateIdx(int clip)
    {
        for (var i = 0; i < _animationStates.Count; i++)
            if (_animationStates[i].animIndex == clip) return i;
        return 0;
    }

    /// <summary>Returns the index of the clip (not of the state) that belongs to the current state.</summary>
    public int GetCurAnimationStateIdx() => _curAnimationState?.animIndex ?? -1;

    /// <summary>Seconds since the current state was entered.</summary>
    public float GetCurAnimationStatePastTime() => _curAnimationState?.PastTime ?? 0f;

    /// <summary>Returns the prototype and the pool of the state machines for the kind of a figure.</summary>
    static Graph GraphOf(InstancedCombatUnit unit) => unit.uType switch
    {
        ECombatUnitType.Humanoid => soldiers,
        ECombatUnitType.None => empty,
        _ => vehicles,
    };

    /// <summary>Copies this prototype with all its states.</summary>
    AnimationSystem Copy(Graph graph)
    {
        AnimationSystem copy = new() { graph = graph };
        foreach (var state in _animationStates) copy._animationStates.Add(state.Copy());
        return copy;
    }

    /// <summary>Prepares the state machine for a figure and enters the first state.</summary>
    void ReBind(InstancedCombatUnit unit)
    {
        _bindedCombatUnit = unit;
        SetParamDefault();
        foreach (var state in _animationStates) state.ReBind(this);
        ResetAnimationState();
    }

    /// <summary>Adds a state to this prototype.</summary>
    T Add<T>(T state) where T : AnimationState
    {
        state.index = _animationStates.Count;
        _animationStates.Add(state);
        return state;
    }

    /// <summary>Adds a state that plays a clip to this prototype.</summary>
    /// <param name="clip">Returns the index of the clip in the model of a figure.</param>
    /// <param name="fade">Seconds of the fade from the previous clip.</param>
    AnimationState Clip(Func<CombatUnitDataProxy, int> clip, bool isLoop = false, float fade = 0.2f) =>
        Add(new AnimationState(clip, isLoop, fade));

    /// <summary>The state machines for one kind of figure: a prototype that is only copied, and the unused copies.</summary>
    sealed class Graph
    {
        public readonly AnimationSystem Prototype = new();
        public readonly Stack<AnimationSystem> Unused = new(64);

        public Graph(Action<AnimationSystem> build) => build(Prototype);
    }
}
