namespace Trelm.Battle;

/// <summary>What an entity does while its machine is in this state. Who overrides a step calls the base version first.</summary>
/// <remarks>A state lives as long as its machine, so it still holds what its last use left: set every field in <see cref="OnActive"/>.</remarks>
public abstract class FSMStateBase<T> where T : class
{
    bool _bActive;

    /// <summary>What it was last entered with.</summary>
    protected FSMChangeStateParam mParams;

    public int StateID { get; private set; }
    public FSMBase<T> FSM { get; private set; } = null!;

    /// <summary>Whom the machine drives.</summary>
    protected T mAgent => FSM.mAgent;

    public bool IsActive() => _bActive;

    /// <param name="iFromStateID">Its own number when it is entered again.</param>
    public virtual void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        _bActive = true;
        mParams = param;
    }

    public virtual void OnExit(int iToStateID) => _bActive = false;

    /// <summary>Each tick. After a change of state that it orders itself, it returns: its fields may have been set anew.</summary>
    public virtual void Update(float dt) { }

    /// <summary>Whether another state may follow.</summary>
    public virtual bool CanChange(int iToStateID) => true;

    /// <summary>The machine goes back to its pool.</summary>
    public virtual void Destroy() { }

    internal void Join(FSMBase<T> fsm, int id) => (FSM, StateID) = (fsm, id);
}
