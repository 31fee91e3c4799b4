namespace Trelm.Battle;

/// <summary>What a towed gun does. From Stretch to AttackMove it is unfolded.</summary>
public sealed class TowedArtilleryFSM : FSMBase<InstancedTowedArtillery>
{
    public enum E_State { Idle, IdleReset, Move, Stretch, PrepareAttack, Attack, AttackMove, Dead, Perform }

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
