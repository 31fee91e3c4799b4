namespace Trelm.Battle;

/// <summary>The tank destroyer fires as long as it has a target, which it need not face exactly.</summary>
public sealed class TankDestroyerStateAttack : VehicleStateAttack<InstancedTankDestroyer>
{
    /// <summary>Degrees to either side that the gun can turn.</summary>
    const float Reach = 45f;

    protected override void Fight(InstancedCombatUnit target, Vector3 direction, float dt)
    {
        var turn = mAgent.MeshDataProxy.FightRotSpeed * dt;
        if (mAgent.IsInBattleEnterTime())
        {
            mAgent.UpdateRot(direction, turn);
            return;
        }
        if (!StaysAfterForeignShots(target)) return;
        var isReady = mAgent.MainWeapon.IsReadyFire(dt);
        // it uses the time of reloading to face its target
        var isTurning = (Maths.Angle(mAgent.GetForwardXZPlane(), direction) > Reach || mAgent.MainWeapon.IsReloadingWeapon()) && mAgent.UpdateRot(direction, turn);
        if (isReady && !isTurning) FireMainWeapon();
        UseSecondaryWeapon(target, dt);
    }
}
