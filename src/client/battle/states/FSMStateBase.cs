namespace Trelm.Battle;

/// <summary>
/// Base class for the states of a state machine. Each state defines what the agent does while this is the current state. Overrides must
/// call the base method first.
/// </summary>
/// <remarks>
/// State objects are pooled together with their state machine, so their fields still have the values of the previous agent. Set every field
/// in <see cref="OnActive"/>.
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

    /// <summary>Called when the state is entered.</summary>
    /// <param name="iFromStateID">
    /// Id of the previous state. It is the state's own id when the state is entered again or is the first one.
    /// </param>
    public virtual void OnActive(int iFromStateID, FSMChangeStateParam param) => mParams = param;

    /// <summary>Called when the state is left.</summary>
    /// <param name="iToStateID">Id of the next state.</param>
    public virtual void OnExit(int iToStateID) { }

    /// <summary>
    /// Called in every update of the agent. An override has to return at once after it has changed the state, because this state may
    /// already have been entered again, with new values in its fields.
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
