namespace Trelm.Battle;

/// <summary>A tank destroyer. It has no turret, so its gun points where the hull points.</summary>
public sealed class InstancedTankDestroyer : InstancedVehicle
{
    /// <summary>The state machine, taken from a pool in <see cref="OnInit"/> and returned in <see cref="OnDestroy"/>.</summary>
    internal TankDestroyerFSM m_TankDestroyerFSM = null!;

    protected override IFSM Machine => m_TankDestroyerFSM;
    protected override int PerformState => (int)TankDestroyerFSM.E_State.Perform;

    /// <summary>Starts the state machine.</summary>
    public override void OnInit()
    {
        base.OnInit();
        m_TankDestroyerFSM = FSMManager.instance.combatTankDestroyerFSMPools.Get();
        m_TankDestroyerFSM.SetAgent(this);
        m_TankDestroyerFSM.InitState(TankDestroyerFSM.E_State.Idle);
    }

    public override void OnDestroy()
    {
        base.OnDestroy();
        FSMManager.instance.combatTankDestroyerFSMPools.Release(m_TankDestroyerFSM);
        m_TankDestroyerFSM = null!;
    }

    /// <summary>True for a rocket launcher: its weapon fires several shots before it reloads.</summary>
    public bool IsKatyusha() => MainWeapon is { m_data.clipCapacity: > 1 };
}
