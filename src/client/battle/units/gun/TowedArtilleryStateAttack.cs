namespace Trelm.Battle;

/// <summary>The gun fires as long as it has a target, once it faces it.</summary>
public sealed class TowedArtilleryStateAttack : FSMStateBase<InstancedTowedArtillery>
{
    /// <summary>Pushed harder than this, it returns to its place while it reloads.</summary>
    const float PushForceLimit = 2f;

    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        mAgent.StopMove();
        mAgent.MainWeapon.ResetAttackInterval();
    }

    public override void Update(float dt)
    {
        base.Update(dt);
        if (mAgent.SearchEnemy() is not { } target)
        {
            FSM.ChangeState(TowedArtilleryFSM.E_State.PrepareAttack);
            return;
        }
        mAgent.VerifyWeapon(target);
        // that may have fired, with all that follows
        if (!IsActive()) return;
        var isTurning = mAgent.UpdateRot((target.positionXZPlane - mAgent.positionXZPlane).Normalised(), mAgent.MeshDataProxy.FightRotSpeed * dt);
        if (mAgent.IsInBattleEnterTime()) return;
        var weapon = mAgent.MainWeapon;
        var isReloading = weapon.IsReloadingWeapon();
        if (weapon.IsReadyFire(dt) && !isTurning)
        {
            mAgent.animationSys.SetIsFire(true);
            mAgent.TrySetAttachedCombatUnitsIsFire(true);
            weapon.ResetAttackInterval();
        }
        if (isReloading && mAgent.instForceManager.GetRepulsiveForce(blockOther: false).Length() > PushForceLimit) FSM.ChangeState(TowedArtilleryFSM.E_State.AttackMove);
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.animationSys.SetIsFire(false);
        mAgent.StopMove();
        mAgent.Troop?.troopAudioMgr?.RemoveAttack(mAgent.id);
    }
}
