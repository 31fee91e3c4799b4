namespace Trelm.Battle;

/// <summary>A tank destroyer: its gun points where the hull does.</summary>
public sealed class InstancedTankDestroyer : InstancedVehicle
{
    /// <summary>Lent from set-up to release.</summary>
    internal TankDestroyerFSM m_TankDestroyerFSM = null!;

    protected override IFSM Machine => m_TankDestroyerFSM;
    protected override int PerformState => (int)TankDestroyerFSM.E_State.Perform;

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

    /// <summary>It carries rockets.</summary>
    public bool IsKatyusha() => MainWeapon is { m_data.clipCapacity: > 1 };
}
