namespace Trelm.Battle;

/// <summary>The tank follows its way, and its turret looks there.</summary>
public sealed class TankStateMove : VehicleStateMove<InstancedTank>
{
    protected override void OnMoved(Vector3 pull, float dt) => mAgent.RotTurretTowardsTarget(pull.Normalised(), mAgent.MeshDataProxy.RotSpeed * dt);
}
