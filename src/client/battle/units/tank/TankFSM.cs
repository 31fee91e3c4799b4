namespace Trelm.Battle;

/// <summary>The states of a tank.</summary>
public sealed class TankFSM : FSMBase<InstancedTank>
{
    public enum E_State { Idle, IdleReset, Move, PrepareAttack, Attack, AttackMove, Dead, DeadTurretParabola, Perform }

    /// <summary>Creates all states.</summary>
    public TankFSM()
    {
        AddState(E_State.Idle, new TankStateIdle());
        AddState(E_State.IdleReset, new TankStateIdleReset());
        AddState(E_State.Move, new TankStateMove());
        AddState(E_State.PrepareAttack, new TankStatePrepareAttack());
        AddState(E_State.Attack, new TankStateAttack());
        AddState(E_State.AttackMove, new TankStateAttackMove());
        AddState(E_State.Dead, new TankStateDead());
        AddState(E_State.DeadTurretParabola, new TankStateDeadTurretParabola());
        AddState(E_State.Perform, new TankStatePerform());
    }

    public E_State State => (E_State)CurStateID;
}
