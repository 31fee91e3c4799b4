namespace Trelm.Battle;

/// <summary>The gun turns towards its target and fires as soon as it faces the target.</summary>
public sealed class ArtilleryStateAttack : VehicleStateAttack<InstancedArtillery>
{
    protected override void Fight(InstancedCombatUnit target, Vector3 direction, float dt)
    {
        var isTurning = mAgent.UpdateRot(direction, mAgent.MeshDataProxy.FightRotSpeed * dt);
        if (mAgent.IsInBattleEnterTime() || !IsActiveAfterVerifyWeapon(target)) return;
        if (mAgent.MainWeapon.IsReadyFire(dt) && !isTurning) FireMainWeapon();
    }
}
