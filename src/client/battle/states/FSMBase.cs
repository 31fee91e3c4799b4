using System.Runtime.CompilerServices;
using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>A state machine that is lent to one entity after another; its states stay with it.</summary>
/// <remarks>Changes may be ordered from inside a change: the last one wins.</remarks>
public class FSMBase<T> : IFSM, IReset, IDisposable where T : class
{
    const int None = -1;

    readonly Dictionary<int, FSMStateBase<T>> _dicStates = [];
    readonly List<FSMStateBase<T>> _lisStates = [];
    FSMStateBase<T>? _curState;

    /// <summary>Whom it drives; there only while the machine is lent.</summary>
    public T mAgent { get; private set; } = null!;

    /// <summary>-1 before the first state.</summary>
    public int CurStateID => _curState?.StateID ?? None;

    public void SetAgent(T agent) => mAgent = agent;
    public void ClearAgent() => mAgent = null!;

    /// <summary>Null before the first state.</summary>
    public FSMStateBase<T>? GetCurrentState() => _curState;

    /// <summary>Registers a state under its number; the first one keeps it.</summary>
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

    /// <summary>Lets every state drop what it holds; they stay registered.</summary>
    public void ClearState()
    {
        foreach (var state in _lisStates) state.Destroy();
    }

    /// <summary>Begins anew: whatever state the last borrower left it in is not asked and not told.</summary>
    public void InitState(int id, FSMChangeStateParam param = default)
    {
        if (!_dicStates.TryGetValue(id, out var state)) DebugUtil.LogE("状态机初始化没有该状态");
        else (_curState = state).OnActive(id, param);
    }

    public void ChangeState(int id, FSMChangeStateParam param = default)
    {
        if (!_dicStates.TryGetValue(id, out var state)) DebugUtil.LogE("状态机没有该状态");
        else ChangeState(state, param);
    }

    /// <summary>Enters a state, unless the current one refuses. The current one itself is entered again, without being left.</summary>
    public bool ChangeState(FSMStateBase<T> state, FSMChangeStateParam param)
    {
        // whatever a state does may end its agent, which gives the machine back
        if (mAgent is not { } agent) return false;
        var from = _curState;
        if (from is not null && from != state)
        {
            if (!from.CanChange(state.StateID)) return false;
            from.OnExit(state.StateID);
            if (mAgent != agent) return false;
        }
        _curState = state;
        state.OnActive(from?.StateID ?? 0, param);
        return true;
    }

    public void Update(float dt) => _curState?.Update(dt);

    /// <summary>The pool has it back.</summary>
    public void Reset()
    {
        ClearState();
        ClearAgent();
    }

    public void Dispose() => GC.SuppressFinalize(this);

    // the same by the names of a machine's states

    protected void AddState<S>(S id, FSMStateBase<T> state) where S : struct, Enum => AddState(Number(id), state);
    public void InitState<S>(S id, FSMChangeStateParam param = default) where S : struct, Enum => InitState(Number(id), param);
    public void ChangeState<S>(S id, FSMChangeStateParam param = default) where S : struct, Enum => ChangeState(Number(id), param);

    static int Number<S>(S id) where S : struct, Enum => Unsafe.BitCast<S, int>(id);
}
