namespace Trelm.Battle;

/// <summary>A tank: hull and turret turn by themselves.</summary>
public sealed class InstancedTank : InstancedVehicle
{
    /// <summary>Degrees within which the turret is there.</summary>
    const float TurretIsThere = 5f;

    /// <summary>Lent from set-up to release.</summary>
    internal TankFSM m_TankFSM = null!;

    protected override IFSM Machine => m_TankFSM;
    protected override int PerformState => (int)TankFSM.E_State.Perform;

    public override void OnInit()
    {
        base.OnInit();
        m_TankFSM = FSMManager.instance.combatTankFSMPools.Get();
        m_TankFSM.SetAgent(this);
        m_TankFSM.InitState(TankFSM.E_State.Idle);
    }

    public override void OnDestroy()
    {
        base.OnDestroy();
        FSMManager.instance.combatTankFSMPools.Release(m_TankFSM);
        m_TankFSM = null!;
    }

    /// <summary>True while the turret was not yet there before this step.</summary>
    [NotExposed]
    public bool RotTurretTowardsTarget(Vector3 direction, float maxDegrees)
    {
        var goal = Rotation.Look(direction);
        var isTurning = Rotation.Angle(_turretWorldRot, goal) > TurretIsThere;
        _turretWorldRot = Rotation.Towards(_turretWorldRot, goal, maxDegrees);
        PlayAudioTurretRot(isTurning);
        return isTurning;
    }
}
