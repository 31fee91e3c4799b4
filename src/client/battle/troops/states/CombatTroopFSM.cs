namespace Trelm.Battle;

/// <summary>The state machine of a troop. Each state carries out one kind of order by passing it on to the figures.</summary>
public sealed class CombatTroopFSM : FSMBase<CombatTroopIns>
{
    public enum E_State
    {
        Idle, Move, Attack, Dead, Teleport, Entrenchment,
        Garrison, GarrisonAttack, GarrisonWait, GarrisonIn, GarrisonOut, GarrisonMove,
        BunkerIn, BunkerOut, BunkerIdle, BunkerAttack,
    }

    /// <summary>Registers the object for each state.</summary>
    public CombatTroopFSM()
    {
        AddState(E_State.Idle, new CombatTroopStateIdle());
        AddState(E_State.Move, new CombatTroopStateMove());
        AddState(E_State.Attack, new CombatTroopStateAttack());
        AddState(E_State.Dead, new CombatTroopStateDead());
        AddState(E_State.Teleport, new CombatTroopStateTeleport());
        AddState(E_State.Entrenchment, new CombatTroopStateEntrenchment());
        AddState(E_State.Garrison, new CombatTroopStateGarrison());
        AddState(E_State.GarrisonAttack, new CombatTroopStateGarrisonAttack());
        AddState(E_State.GarrisonWait, new CombatTroopStateGarrisonWait());
        AddState(E_State.GarrisonIn, new CombatTroopStateGarrisonIn());
        AddState(E_State.GarrisonOut, new CombatTroopStateGarrisonOut());
        AddState(E_State.GarrisonMove, new CombatTroopStateGarrisonMove());
        AddState(E_State.BunkerIn, new CombatTroopStateBunkerIn());
        AddState(E_State.BunkerOut, new CombatTroopStateBunkerOut());
        AddState(E_State.BunkerIdle, new CombatTroopStateBunkerIdle());
        AddState(E_State.BunkerAttack, new CombatTroopStateBunkerAttack());
    }

    public E_State State => (E_State)CurStateID;
}
