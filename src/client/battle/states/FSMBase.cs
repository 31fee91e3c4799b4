using System.Runtime.CompilerServices;
using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// A pooled state machine that controls an entity, its agent. When the agent is gone, the state machine returns to its pool and later gets
/// another agent. Its state objects are used again, too.
/// </summary>
/// <remarks>
/// A state may request another change of state while it is entered or left. Then the state that is entered last is the new one.
/// </remarks>
public class FSMBase<T> : IFSM, IReset, IDisposable where T : class
{
    const int None = -1;

    /// <summary>The states by their ids.</summary>
    readonly Dictionary<int, FSMStateBase<T>> _dicStates = [];

    /// <summary>The same states in the order in which they were added.</summary>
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
        // The text means: "There is no state with this id."
        DebugUtil.LogE($"不包含指定ID的状态。iStateID: {id}");
        return null;
    }

    /// <summary>Makes all states release their resources. They stay registered.</summary>
    public void ClearState()
    {
        foreach (var state in _lisStates) state.Destroy();
    }

    /// <summary>
    /// Enters the first state for a new agent. The current state may still be that of the previous agent, so it is replaced without calling
    /// its <see cref="FSMStateBase{T}.CanChange"/> and <see cref="FSMStateBase{T}.OnExit"/>.
    /// </summary>
    public void InitState(int id, FSMChangeStateParam param = default)
    {
        if (!_dicStates.TryGetValue(id, out var state))
        {
            // The text means: "The state machine does not have the first state that it should enter."
            DebugUtil.LogE("状态机初始化没有该状态");
            return;
        }
        _curState = state;
        // The first state has no previous state, so pass its own id instead.
        state.OnActive(id, param);
    }

    public void ChangeState(int id, FSMChangeStateParam param = default)
    {
        // The text means: "The state machine does not have this state."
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
        if (mAgent is not { } agent) return false;
        var previousState = _curState;
        if (previousState is not null && previousState != state)
        {
            if (!previousState.CanChange(state.StateID)) return false;
            previousState.OnExit(state.StateID);
            // OnExit may have destroyed the agent. Then this state machine is back in its pool, or already has another agent.
            if (mAgent != agent) return false;
        }
        _curState = state;
        // Without a previous state, pass the id 0, which is the first state of each state machine.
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

    /// <summary>Returns the number of an enum value. In contrast to a cast through object, this allocates nothing.</summary>
    static int Number<S>(S id) where S : struct, Enum => Unsafe.BitCast<S, int>(id);
}
