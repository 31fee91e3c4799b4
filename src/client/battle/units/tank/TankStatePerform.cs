namespace Trelm.Battle;

/// <summary>The tank drives to a given position and stays there.</summary>
public sealed class TankStatePerform : UnitStatePerform<InstancedTank>
{
    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.PlayAudioTurretRot(isActive: false);
    }

    protected override void OnMoved(Vector3 pull, float dt) =>
        mAgent.RotTurretTowardsTarget(pull.Normalised(), mAgent.MeshDataProxy.FightRotSpeed * dt);
}
