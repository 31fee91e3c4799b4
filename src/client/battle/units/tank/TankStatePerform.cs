namespace Trelm.Battle;

/// <summary>The tank goes where a scene needs it.</summary>
public sealed class TankStatePerform : UnitStatePerform<InstancedTank>
{
    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.PlayAudioTurretRot(isActive: false);
    }

    protected override void OnMoved(Vector3 pull, float dt) => mAgent.RotTurretTowardsTarget(pull.Normalised(), mAgent.MeshDataProxy.FightRotSpeed * dt);
}
