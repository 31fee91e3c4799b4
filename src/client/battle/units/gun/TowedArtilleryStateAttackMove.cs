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

    /// <summary>
    /// Rolls the gun back to its place. When one of its weapons has reloaded, or when there is no target, the gun looks for a target again.
    /// </summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        var isReloading = mAgent.MainWeapon.IsReloadingWeapon() && mAgent.SecondaryWeapon.IsReloadingWeapon();
        if (!isReloading || mAgent.SearchEnemy() is not { } target)
        {
            FSM.ChangeState(TowedArtilleryFSM.E_State.PrepareAttack);
            return;
        }
        // Each shot applies a hit that the server has reported. If a weapon was replaced, its last hits would never be applied, so
        // VerifyWeapon fires the shots for them.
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
