namespace Trelm.Battle;

/// <summary>The gun was pushed off its place and rolls back while it reloads.</summary>
public sealed class TowedArtilleryStateAttackMove : FSMStateBase<InstancedTowedArtillery>
{
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        mAgent.CleanThresholdValue();
    }

    public override void Update(float dt)
    {
        base.Update(dt);
        if (!mAgent.MainWeapon.IsReloadingWeapon() || !mAgent.SecondaryWeapon.IsReloadingWeapon() || mAgent.SearchEnemy() is not { } target)
        {
            FSM.ChangeState(TowedArtilleryFSM.E_State.PrepareAttack);
            return;
        }
        mAgent.VerifyWeapon(target);
        // that may have fired, with all that follows
        if (IsActive()) mAgent.UpdateEmbattlePos(dt, target);
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.StopMove();
    }
}
