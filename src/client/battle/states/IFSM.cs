namespace Trelm.Battle;

/// <summary>A state machine for any kind of agent.</summary>
public interface IFSM
{
    /// <summary>Id of the current state, or -1 before the first one.</summary>
    int CurStateID { get; }

    void ChangeState(int id, FSMChangeStateParam param = default);
    void Update(float dt);
}
