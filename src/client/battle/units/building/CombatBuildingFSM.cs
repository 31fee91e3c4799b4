namespace Trelm.Battle;

/// <summary>The states of a building in a battle.</summary>
public sealed class CombatBuildingFSM : FSMBase<CombatBuildingIns>
{
    public enum E_State { Idle, Attack, Dead }

    /// <summary>Creates all states.</summary>
    public CombatBuildingFSM()
    {
        AddState(E_State.Idle, new CombatBuildingStateIdle());
        AddState(E_State.Attack, new CombatBuildingStateAttack());
        AddState(E_State.Dead, new CombatBuildingStateDead());
    }

    public E_State State => (E_State)CurStateID;
}
