namespace Trelm.Battle;

/// <summary>The tank returns to its place during a fight and keeps its turret aimed at the target.</summary>
public sealed class TankStateAttackMove : VehicleStateAttackMove<InstancedTank>
{
    /// <summary>Moves the tank, and turns its turret towards the target.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        if (!IsActive() || mAgent.SearchEnemy() is not { } target) return;
        var toTarget = (target.m_position - mAgent.m_position).Normalised();
        mAgent.RotTurretTowardsTarget(toTarget, mAgent.MeshDataProxy.FightRotSpeed * dt);
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.PlayAudioTurretRot(isActive: false);
    }
}
