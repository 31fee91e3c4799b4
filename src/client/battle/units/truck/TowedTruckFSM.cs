namespace Trelm.Battle;

/// <summary>The states of a truck. A truck begins in the state Idle.</summary>
public sealed class TowedTruckFSM : FSMBase<InstancedTowedTruck>
{
    public enum E_State { Binding, Idle, IdleReset, Move, Perform }

    /// <summary>Creates all states.</summary>
    public TowedTruckFSM()
    {
        AddState(E_State.Binding, new TowedTruckStateBinding());
        AddState(E_State.Idle, new TowedTruckStateIdle());
        AddState(E_State.IdleReset, new TowedTruckStateIdleReset());
        AddState(E_State.Move, new TowedTruckStateMove());
        AddState(E_State.Perform, new TowedTruckStatePerform());
    }

    public E_State State => (E_State)CurStateID;
}
