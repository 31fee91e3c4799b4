namespace Trelm.Battle;

/// <summary>A state machine, whomever it drives.</summary>
public interface IFSM
{
    /// <summary>-1 before the first state.</summary>
    int CurStateID { get; }

    void ChangeState(int id, FSMChangeStateParam param = default);
    void Update(float dt);
}
