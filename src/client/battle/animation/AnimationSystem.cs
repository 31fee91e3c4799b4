namespace Trelm.Battle;

/// <summary>Chooses a figure's clips by what the figure does. There is one prototype for each graph, and pooled copies of it.</summary>
public sealed partial class AnimationSystem
{
    static readonly Graph soldiers = new(static prototype => prototype.InitForInfantry()), vehicles = new(static prototype => prototype.InitForVehicle()), nobody = new(static _ => { });

    readonly List<AnimationState> _animationStates = new(16);
    Graph graph = null!;
    InstancedCombatUnit _bindedCombatUnit = null!;
    AnimationState? _curAnimationState;

    public InstancedCombatUnit BindUnit => _bindedCombatUnit;

    /// <summary>A machine for the figure, at the beginning of its kind's graph.</summary>
    public static AnimationSystem Create(InstancedCombatUnit unit)
    {
        var graph = GraphOf(unit);
        if (!graph.Free.TryPop(out var system)) system = graph.Prototype.Copy(graph);
        system.ReBind(unit);
        return system;
    }

    /// <summary>Gives the machine back to its pool.</summary>
    public static void Release(AnimationSystem? system)
    {
        if (system is null) return;
        // what goes on in its state, a sound for instance, ends with its own figure
        system._curAnimationState?.OnExit(system);
        system._curAnimationState = null;
        system.graph.Free.Push(system);
    }

    /// <summary>The figure has another mesh, and goes on with what it does; only one that moves in another way needs another machine.</summary>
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

    /// <summary>Once in each update of the figure, before its own state machine: what that sets is seen in the next one.</summary>
    public void OnUpdate(float dt) => _curAnimationState?.OnUpdate(this, dt);

    /// <summary>Enters the first state again.</summary>
    public void ResetAnimationState()
    {
        if (_animationStates.Count > 0) SetCurAnimationState(_animationStates[0]);
    }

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

    /// <summary>The first state with a clip; 0 for none.</summary>
    public int GetAnimationStateIdx(int clip)
    {
        for (var i = 0; i < _animationStates.Count; i++)
            if (_animationStates[i].animIndex == clip) return i;
        return 0;
    }

    /// <summary>The clip of the current state.</summary>
    public int GetCurAnimationStateIdx() => _curAnimationState?.animIndex ?? -1;

    /// <summary>Seconds since the current state was entered.</summary>
    public float GetCurAnimationStatePastTime() => _curAnimationState?.PastTime ?? 0f;

    static Graph GraphOf(InstancedCombatUnit unit) => unit.uType switch
    {
        ECombatUnitType.Humanoid => soldiers,
        ECombatUnitType.None => nobody,
        _ => vehicles,
    };

    AnimationSystem Copy(Graph graph)
    {
        AnimationSystem copy = new() { graph = graph };
        foreach (var state in _animationStates) copy._animationStates.Add(state.Copy());
        return copy;
    }

    void ReBind(InstancedCombatUnit unit)
    {
        _bindedCombatUnit = unit;
        SetParamDefault();
        foreach (var state in _animationStates) state.ReBind(this);
        ResetAnimationState();
    }

    T Add<T>(T state) where T : AnimationState
    {
        state.index = _animationStates.Count;
        _animationStates.Add(state);
        return state;
    }

    AnimationState Clip(Func<CombatUnitDataProxy, int> clip, bool isLoop = false, float fade = 0.2f) => Add(new AnimationState(clip, isLoop, fade));

    /// <summary>A machine that is never lent, and those that are free.</summary>
    sealed class Graph
    {
        public readonly AnimationSystem Prototype = new();
        public readonly Stack<AnimationSystem> Free = new(64);

        public Graph(Action<AnimationSystem> build) => build(Prototype);
    }
}
