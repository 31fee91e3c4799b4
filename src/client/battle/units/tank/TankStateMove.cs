namespace Trelm.Battle;

/// <summary>The tank follows its path, and its turret points along the path.</summary>
public sealed class TankStateMove : VehicleStateMove<InstancedTank>
{
    protected override void OnMoved(Vector3 pull, float dt) =>
        mAgent.RotTurretTowardsTarget(pull.Normalised(), mAgent.MeshDataProxy.RotSpeed * dt);
}
