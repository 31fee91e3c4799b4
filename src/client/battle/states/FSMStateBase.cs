namespace Trelm.Battle;

/// <summary>
/// Base class for states. It defines what an entity does while its state machine is in this state. Overrides must call the base method
/// first.
/// </summary>
/// <remarks>
/// A state object is used again together with its state machine, and its fields still have the values of the last use. Set every field in
/// <see cref="OnActive"/>.
/// </remarks>
public abstract class FSMStateBase<T> where T : class
{
    /// <summary>The parameters with which the state was last entered.</summary>
    protected FSMChangeStateParam mParams;

    public int StateID { get; private set; }
    public FSMBase<T> FSM { get; private set; } = null!;

    /// <summary>The entity that the state machine controls.</summary>
    protected T mAgent => FSM.mAgent;

    /// <summary>
    /// Returns whether this is still the current state and the agent still exists. Check this after each call that could change the state
    /// or destroy the agent.
    /// </summary>
    public bool IsActive() => mAgent is not null && FSM.GetCurrentState() == this;

    /// <param name="iFromStateID">
    /// Id of the previous state. It is the state's own id when the state is entered again or is the first one.
    /// </param>
    public virtual void OnActive(int iFromStateID, FSMChangeStateParam param) => mParams = param;
    public virtual void OnExit(int iToStateID) { }

    /// <summary>
    /// Called in every tick. Return immediately after changing the state, because the fields may already have values of a new use.
    /// </summary>
    public virtual void Update(float dt) { }

    /// <summary>Returns whether the state machine may change to another state.</summary>
    public virtual bool CanChange(int iToStateID) => true;

    /// <summary>Releases the resources of the state. Called when the state machine returns to its pool.</summary>
    public virtual void Destroy() { }

    internal void Join(FSMBase<T> fsm, int id)
    {
        FSM = fsm;
        StateID = id;
    }
}
