namespace Trelm.Battle;

/// <summary>The soldier turns towards its target and shoots.</summary>
public sealed class InfantryStateAttack : FSMStateBase<InstancedInfantry>
{
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        mAgent.StopMove();
        mAgent.MainWeapon.ResetAttackInterval();
        mAgent.animationSys.SetIsAttack(true);
    }

    /// <summary>Turns the soldier towards its target and fires. If a grenade is ready, another state throws it.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        if (mAgent.IsNeedAttackMove() != InstancedInfantry.AttackMove.None)
        {
            FSM.ChangeState(InfantryFSM.E_State.AttackMove);
            return;
        }
        if (mAgent.SearchEnemy() is not { } target) return;
        // Each shot applies a hit that the server has reported. If a weapon was replaced, its last hits would never be applied, so
        // VerifyWeapon fires the shots for them.
        mAgent.VerifyWeapon(target);
        // The shot can kill a figure, and scripts that react to the death can end this state.
        if (!IsActive()) return;
        if (!mAgent.SecondaryWeapon.IsReloadingWeapon())
        {
            // A grenade is ready. PrepareAttack then chooses the state that throws it.
            FSM.ChangeState(InfantryFSM.E_State.PrepareAttack);
            return;
        }

        // Turn towards the target. For a lying soldier, the animation shows the side to which it turns.
        var direction = mAgent.HorizontalDirectionTo(target);
        var isTargetLeft = Vector3.Cross(mAgent.GetForwardXZPlane(), direction).Y > 0f;
        var turnDirection = isTargetLeft ? ECombatUnitRotDir.Left : ECombatUnitRotDir.Right;
        var isTurning = mAgent.UpdateRot(direction, mAgent.MeshDataProxy.FightRotSpeed * dt);
        var animation = mAgent.animationSys;
        animation.SetRotDir(isTurning ? turnDirection : ECombatUnitRotDir.None);
        if (mAgent.IsInBattleEnterTime()) return;

        // SetIsFire starts the firing clip. AnimationSystem then fires the weapon at the right moment of this clip.
        var weapon = mAgent.MainWeapon;
        var isReloading = weapon.IsReloadingWeapon();
        if (weapon.IsReadyFire(dt) && !isTurning)
        {
            animation.SetIsFire(true);
            weapon.ResetAttackInterval();
        }
        if (isReloading) animation.SetIsFire(false);
        animation.SetIsReloading(isReloading);
    }

    /// <summary>Ends the sound and the animations of the attack.</summary>
    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.Troop?.troopAudioMgr?.RemoveAttack(mAgent.id);
        var animation = mAgent.animationSys;
        animation.SetIsReloading(false);
        animation.SetIsAttack(false);
        animation.SetIsFire(false);
        animation.SetRotDir(ECombatUnitRotDir.None);
    }
}
