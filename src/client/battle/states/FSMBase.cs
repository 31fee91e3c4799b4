using System.Runtime.CompilerServices;
using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// A state machine that is pooled. In each use it controls another entity, its agent. The state objects belong to the state machine and are
/// used again with it.
/// </summary>
/// <remarks>
/// A state may request another change of state while it is entered or left. The change that is carried out last determines the new state.
/// </remarks>
public class FSMBase<T> : IFSM, IReset, IDisposable where T : class
{
    const int None = -1;

    readonly Dictionary<int, FSMStateBase<T>> _dicStates = [];
    readonly List<FSMStateBase<T>> _lisStates = [];
    FSMStateBase<T>? _curState;

    /// <summary>The entity that this state machine controls. Null while the state machine is in its pool.</summary>
    public T mAgent { get; private set; } = null!;

    /// <summary>Id of the current state, or -1 before the first one.</summary>
    public int CurStateID => _curState?.StateID ?? None;

    public void SetAgent(T agent) => mAgent = agent;
    public void ClearAgent() => mAgent = null!;

    /// <summary>Returns the current state, or null before the first one.</summary>
    public FSMStateBase<T>? GetCurrentState() => _curState;

    /// <summary>Registers a state under an id. If the id is already taken, nothing happens.</summary>
    public void AddState(int id, FSMStateBase<T> state)
    {
        if (!_dicStates.TryAdd(id, state)) return;
        state.Join(this, id);
        _lisStates.Add(state);
    }

    public void DeleteState(FSMStateBase<T> state)
    {
        if (_dicStates.Remove(state.StateID, out var registered)) _lisStates.Remove(registered);
    }

    public FSMStateBase<T>? GetState(int id)
    {
        if (_dicStates.TryGetValue(id, out var state)) return state;
        DebugUtil.LogE($"不包含指定ID的状态。iStateID: {id}");
        return null;
    }

    /// <summary>Makes all states release their resources. They stay registered.</summary>
    public void ClearState()
    {
        foreach (var state in _lisStates) state.Destroy();
    }

    /// <summary>
    /// Enters the first state of a new use. The current state may be left from the previous use, so it is replaced without being asked or
    /// notified.
    /// </summary>
    public void InitState(int id, FSMChangeStateParam param = default)
    {
        if (!_dicStates.TryGetValue(id, out var state))
        {
            DebugUtil.LogE("状态机初始化没有该状态");
            return;
        }
        _curState = state;
        state.OnActive(id, param);
    }

    public void ChangeState(int id, FSMChangeStateParam param = default)
    {
        if (!_dicStates.TryGetValue(id, out var state)) DebugUtil.LogE("状态机没有该状态");
        else ChangeState(state, param);
    }

    /// <summary>
    /// Enters a state, unless the current state refuses the change. If the given state is the current one, it is entered again without
    /// being left first.
    /// </summary>
    /// <returns>True when the state has been entered.</returns>
    public bool ChangeState(FSMStateBase<T> state, FSMChangeStateParam param)
    {
        // A callback of a state may destroy the agent, which returns this state machine to its pool. Comparing the agents reveals that.
        if (mAgent is not { } agent) return false;
        var previousState = _curState;
        if (previousState is not null && previousState != state)
        {
            if (!previousState.CanChange(state.StateID)) return false;
            previousState.OnExit(state.StateID);
            if (mAgent != agent) return false;
        }
        _curState = state;
        state.OnActive(previousState?.StateID ?? 0, param);
        return true;
    }

    public void Update(float dt) => _curState?.Update(dt);

    /// <summary>Prepares the state machine for its next use. Called when it returns to its pool.</summary>
    public void Reset()
    {
        ClearState();
        ClearAgent();
    }

    public void Dispose() => GC.SuppressFinalize(this);

    // The same methods for ids that are defined as an enum.

    protected void AddState<S>(S id, FSMStateBase<T> state) where S : struct, Enum => AddState(Number(id), state);
    public void InitState<S>(S id, FSMChangeStateParam param = default) where S : struct, Enum => InitState(Number(id), param);
    public void ChangeState<S>(S id, FSMChangeStateParam param = default) where S : struct, Enum => ChangeState(Number(id), param);

    static int Number<S>(S id) where S : struct, Enum => Unsafe.BitCast<S, int>(id);
}
