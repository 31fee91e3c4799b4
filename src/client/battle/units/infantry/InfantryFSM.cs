namespace Trelm.Battle;

/// <summary>
/// The states of a soldier. A soldier that an explosion throws goes from Dead to DeadParabola, while it flies, and then to DeadTow, while
/// it slides along the ground.
/// </summary>
public sealed class InfantryFSM : FSMBase<InstancedInfantry>
{
    public enum E_State { Idle, IdleReset, Move, PrepareAttack, Attack, SeconaryAttack, AttackMove, Dead, DeadParabola, DeadTow, Perform }

    /// <summary>Creates all states.</summary>
    public InfantryFSM()
    {
        AddState(E_State.Idle, new InfantryStateIdle());
        AddState(E_State.IdleReset, new InfantryStateIdleReset());
        AddState(E_State.Move, new InfantryStateMove());
        AddState(E_State.PrepareAttack, new InfantryStatePrepareAttack());
        AddState(E_State.Attack, new InfantryStateAttack());
        AddState(E_State.SeconaryAttack, new InfantryStateSecondaryAttack());
        AddState(E_State.AttackMove, new InfantryStateAttackMove());
        AddState(E_State.Dead, new InfantryStateDead());
        AddState(E_State.DeadParabola, new InfantryStateDeadParabola());
        AddState(E_State.DeadTow, new InfantryStateDeadTow());
        AddState(E_State.Perform, new InfantryStatePerform());
    }

    public E_State State => (E_State)CurStateID;
}
