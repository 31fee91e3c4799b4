namespace Trelm.Battle;

/// <summary>The tank turns its turret towards its target and fires as soon as the turret is aimed.</summary>
public sealed class TankStateAttack : VehicleStateAttack<InstancedTank>
{
    protected override bool HasGunners => false;

    /// <summary>Turns the turret towards the target, and fires both weapons as soon as they are ready.</summary>
    protected override void Fight(InstancedCombatUnit target, Vector3 direction, float dt)
    {
        var isTurning = mAgent.RotTurretTowardsTarget(direction, mAgent.MeshDataProxy.FightRotSpeed * dt);
        if (mAgent.IsInBattleEnterTime() || !IsActiveAfterVerifyWeapon(target)) return;
        if (mAgent.MainWeapon.IsReadyFire(dt) && !isTurning) FireMainWeapon();
        UseSecondaryWeapon(target, dt);
    }
}
