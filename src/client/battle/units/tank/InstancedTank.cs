namespace Trelm.Battle;

/// <summary>A tank. Its turret turns independently of its hull.</summary>
public sealed class InstancedTank : InstancedVehicle
{
    /// <summary>The turret counts as aimed when it is off by no more than this many degrees.</summary>
    const float AimTolerance = 5f;

    /// <summary>The state machine, taken from a pool in <see cref="OnInit"/> and returned in <see cref="OnDestroy"/>.</summary>
    internal TankFSM m_TankFSM = null!;

    protected override IFSM Machine => m_TankFSM;
    protected override int PerformState => (int)TankFSM.E_State.Perform;

    /// <summary>Starts the state machine.</summary>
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

    /// <summary>
    /// Turns the turret towards a direction. Returns true while the turret is still turning, including the call in which it reaches the
    /// direction.
    /// </summary>
    [NotExposed]
    public bool RotTurretTowardsTarget(Vector3 direction, float maxDegrees)
    {
        var goal = Rotation.Look(direction);
        var isTurning = Rotation.Angle(_turretWorldRot, goal) > AimTolerance;
        _turretWorldRot = Rotation.Towards(_turretWorldRot, goal, maxDegrees);
        PlayAudioTurretRot(isTurning);
        return isTurning;
    }
}
