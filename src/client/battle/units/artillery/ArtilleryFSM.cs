namespace Trelm.Battle;

/// <summary>
/// The states of a self-propelled gun. Scripts can also request Binding, but there is no such state, so this only logs an error.
/// </summary>
public sealed class ArtilleryFSM : FSMBase<InstancedArtillery>
{
    public enum E_State { Idle, IdleReset, Move, PrepareAttack, Attack, AttackMove, Dead, Binding, Perform }

    /// <summary>Creates all states except Binding, in which the truck of a towed gun waits. A self-propelled gun has no truck.</summary>
    public ArtilleryFSM()
    {
        AddState(E_State.Idle, new ArtilleryStateIdle());
        AddState(E_State.IdleReset, new ArtilleryStateIdleReset());
        AddState(E_State.Move, new ArtilleryStateMove());
        AddState(E_State.PrepareAttack, new ArtilleryStatePrepareAttack());
        AddState(E_State.Attack, new ArtilleryStateAttack());
        AddState(E_State.AttackMove, new ArtilleryStateAttackMove());
        AddState(E_State.Dead, new ArtilleryStateDead());
        AddState(E_State.Perform, new ArtilleryStatePerform());
    }

    public E_State State => (E_State)CurStateID;
}
