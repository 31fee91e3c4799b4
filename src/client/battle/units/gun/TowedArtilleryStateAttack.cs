namespace Trelm.Battle;

/// <summary>The gun turns towards its target and fires as soon as it faces the target.</summary>
public sealed class TowedArtilleryStateAttack : FSMStateBase<InstancedTowedArtillery>
{
    /// <summary>If other figures push the gun with a force above this limit, it returns to its place while it reloads.</summary>
    const float PushForceLimit = 2f;

    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        mAgent.StopMove();
        mAgent.MainWeapon.ResetAttackInterval();
    }

    /// <summary>
    /// Turns the gun towards its target and fires when it is ready. A gun that other figures have pushed away rolls back while it reloads.
    /// </summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        if (mAgent.SearchEnemy() is not { } target)
        {
            FSM.ChangeState(TowedArtilleryFSM.E_State.PrepareAttack);
            return;
        }
        // Each shot applies a hit that the server has reported. If a weapon was replaced, its last hits would never be applied, so
        // VerifyWeapon fires the shots for them.
        mAgent.VerifyWeapon(target);
        // The shot can kill a figure, and scripts that react to the death can end this state.
        if (!IsActive()) return;
        var isTurning = mAgent.UpdateRot(mAgent.HorizontalDirectionTo(target), mAgent.MeshDataProxy.FightRotSpeed * dt);
        // The gun may turn, but not fire yet, when the battle has just begun.
        if (mAgent.IsInBattleEnterTime()) return;
        var weapon = mAgent.MainWeapon;
        var isReloading = weapon.IsReloadingWeapon();
        if (weapon.IsReadyFire(dt) && !isTurning)
        {
            // Start the firing animation, which fires the shot.
            mAgent.animationSys.SetIsFire(true);
            mAgent.TrySetAttachedCombatUnitsIsFire(true);
            weapon.ResetAttackInterval();
        }
        if (!isReloading) return;
        // Use the time of reloading to return to the gun's place, if other figures push the gun hard.
        var pushForce = mAgent.instForceManager.GetRepulsiveForce(blockOther: false).Length();
        if (pushForce > PushForceLimit) FSM.ChangeState(TowedArtilleryFSM.E_State.AttackMove);
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.animationSys.SetIsFire(false);
        mAgent.StopMove();
        mAgent.Troop?.troopAudioMgr?.RemoveAttack(mAgent.id);
    }
}
