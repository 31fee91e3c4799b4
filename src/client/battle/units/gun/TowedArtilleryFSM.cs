namespace Trelm.Battle;

/// <summary>The states of a towed gun. In the states from Stretch to AttackMove the gun is unfolded or unfolding.</summary>
public sealed class TowedArtilleryFSM : FSMBase<InstancedTowedArtillery>
{
    public enum E_State { Idle, IdleReset, Move, Stretch, PrepareAttack, Attack, AttackMove, Dead, Perform }

    /// <summary>Creates all states.</summary>
    public TowedArtilleryFSM()
    {
        AddState(E_State.Idle, new TowedArtilleryStateIdle());
        AddState(E_State.IdleReset, new TowedArtilleryStateIdleReset());
        AddState(E_State.Move, new TowedArtilleryStateMove());
        AddState(E_State.Stretch, new TowedArtilleryStateStretch());
        AddState(E_State.PrepareAttack, new TowedArtilleryStatePrepareAttack());
        AddState(E_State.Attack, new TowedArtilleryStateAttack());
        AddState(E_State.AttackMove, new TowedArtilleryStateAttackMove());
        AddState(E_State.Dead, new TowedArtilleryStateDead());
        AddState(E_State.Perform, new TowedArtilleryStatePerform());
    }

    public E_State State => (E_State)CurStateID;
}
