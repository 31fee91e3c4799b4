namespace Trelm.Battle;

/// <summary>The tank is destroyed. An explosion may blow off its turret.</summary>
public sealed class TankStateDead : VehicleStateDead<InstancedTank>
{
    /// <summary>Index of the death animation in which the turret is blown off.</summary>
    const int TurretBlownOff = 1;

    protected override int AnimationCount => 3;

    public override bool CanChange(int iToStateID) => iToStateID == (int)TankFSM.E_State.DeadTurretParabola;

    /// <summary>Changes to another state if the turret is blown off. That state moves the turret.</summary>
    protected override void OnDeathAnimationStarted(int animationIndex, float grayTime)
    {
        if (animationIndex == TurretBlownOff) FSM.ChangeState(TankFSM.E_State.DeadTurretParabola, new() { floatVal1 = grayTime });
        else base.OnDeathAnimationStarted(animationIndex, grayTime);
    }
}
