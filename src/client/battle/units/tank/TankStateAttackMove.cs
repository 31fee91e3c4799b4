namespace Trelm.Battle;

/// <summary>The tank returns to its place during a fight and keeps its turret aimed at the target.</summary>
public sealed class TankStateAttackMove : VehicleStateAttackMove<InstancedTank>
{
    public override void Update(float dt)
    {
        base.Update(dt);
        if (IsActive() && mAgent.SearchEnemy() is { } target) mAgent.RotTurretTowardsTarget((target.m_position - mAgent.m_position).Normalised(), mAgent.MeshDataProxy.FightRotSpeed * dt);
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.PlayAudioTurretRot(isActive: false);
    }
}
