namespace Trelm.Battle;

/// <summary>Other figures have pushed the gun away from its place. It rolls back while it reloads.</summary>
public sealed class TowedArtilleryStateAttackMove : FSMStateBase<InstancedTowedArtillery>
{
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        // While others push the gun to and fro, it starts to ignore weak forces. Now it has to react to all forces again.
        mAgent.CleanThresholdValue();
    }

    /// <summary>Rolls the gun back to its place. As soon as one of the gun's weapons has reloaded, the fight continues.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        var isReloading = mAgent.MainWeapon.IsReloadingWeapon() && mAgent.SecondaryWeapon.IsReloadingWeapon();
        if (!isReloading || mAgent.SearchEnemy() is not { } target)
        {
            FSM.ChangeState(TowedArtilleryFSM.E_State.PrepareAttack);
            return;
        }
        // If the next reported hit belongs to a weapon that this figure does not have, VerifyWeapon fires it with a temporary weapon.
        mAgent.VerifyWeapon(target);
        // The shot can kill a figure, and scripts that react to the death can end this state.
        if (IsActive()) mAgent.UpdateEmbattlePos(dt, target);
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.StopMove();
    }
}
