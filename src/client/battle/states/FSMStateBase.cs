namespace Trelm.Battle;

/// <summary>What an entity does while its machine is in this state. Who overrides a step calls the base version first.</summary>
/// <remarks>A state lives as long as its machine, so it still holds what its last use left: set every field in <see cref="OnActive"/>.</remarks>
public abstract class FSMStateBase<T> where T : class
{
    /// <summary>What it was last entered with.</summary>
    protected FSMChangeStateParam mParams;

    public int StateID { get; private set; }
    public FSMBase<T> FSM { get; private set; } = null!;

    /// <summary>Whom the machine drives.</summary>
    protected T mAgent => FSM.mAgent;

    /// <summary>False as soon as another state follows, and once its agent is gone: whatever a state does may lead to that.</summary>
    public bool IsActive() => mAgent is not null && FSM.GetCurrentState() == this;

    /// <param name="iFromStateID">Its own number when it is entered again.</param>
    public virtual void OnActive(int iFromStateID, FSMChangeStateParam param) => mParams = param;
    public virtual void OnExit(int iToStateID) { }

    /// <summary>Each tick. After a change of state that it orders itself, it returns: its fields may have been set anew.</summary>
    public virtual void Update(float dt) { }

    /// <summary>Whether another state may follow.</summary>
    public virtual bool CanChange(int iToStateID) => true;

    /// <summary>The machine goes back to its pool.</summary>
    public virtual void Destroy() { }

    internal void Join(FSMBase<T> fsm, int id) => (FSM, StateID) = (fsm, id);
}
