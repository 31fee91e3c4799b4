namespace Trelm.Battle;

/// <summary>The states of a tank destroyer.</summary>
public sealed class TankDestroyerFSM : FSMBase<InstancedTankDestroyer>
{
    public enum E_State { Idle, IdleReset, Move, PrepareAttack, Attack, AttackMove, Dead, Perform }

    /// <summary>Creates all states.</summary>
    public TankDestroyerFSM()
    {
        AddState(E_State.Idle, new TankDestroyerStateIdle());
        AddState(E_State.IdleReset, new TankDestroyerStateIdleReset());
        AddState(E_State.Move, new TankDestroyerStateMove());
        AddState(E_State.PrepareAttack, new TankDestroyerStatePrepareAttack());
        AddState(E_State.Attack, new TankDestroyerStateAttack());
        AddState(E_State.AttackMove, new TankDestroyerStateAttackMove());
        AddState(E_State.Dead, new TankDestroyerStateDead());
        AddState(E_State.Perform, new TankDestroyerStatePerform());
    }

    public E_State State => (E_State)CurStateID;
}
