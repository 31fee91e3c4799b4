namespace Trelm.Battle;

/// <summary>The tank destroyer fires at its target. It does not have to face the target exactly.</summary>
public sealed class TankDestroyerStateAttack : VehicleStateAttack<InstancedTankDestroyer>
{
    /// <summary>Degrees by which the gun can aim to the left or right of the hull's direction.</summary>
    const float MaxAimAngle = 45f;

    /// <summary>Turns the tank destroyer if necessary, and fires both weapons as soon as they are ready.</summary>
    protected override void Fight(InstancedCombatUnit target, Vector3 direction, float dt)
    {
        var maxTurn = mAgent.MeshDataProxy.FightRotSpeed * dt;
        if (mAgent.IsInBattleEnterTime())
        {
            mAgent.UpdateRot(direction, maxTurn);
            return;
        }
        if (!IsActiveAfterVerifyWeapon(target)) return;
        // Call IsReadyFire in each frame, because it also counts down the time until the next shot.
        var isReady = mAgent.MainWeapon.IsReadyFire(dt);
        // Turn the hull only if the gun cannot aim that far, or while the weapon reloads anyway.
        var shouldTurn = Maths.Angle(mAgent.GetForwardXZPlane(), direction) > MaxAimAngle || mAgent.MainWeapon.IsReloadingWeapon();
        var isTurning = shouldTurn && mAgent.UpdateRot(direction, maxTurn);
        if (isReady && !isTurning) FireMainWeapon();
        UseSecondaryWeapon(target, dt);
    }
}
