namespace Trelm.Battle;

/// <summary>The building fires at its target.</summary>
public sealed class CombatBuildingStateAttack : FSMStateBase<CombatBuildingIns>
{
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        mAgent.MainWeapon.ResetAttackInterval();
    }

    /// <summary>Fires at the target as soon as the weapon is ready. A building does not have to aim.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        if (mAgent.SearchEnemy() is not { } target) return;
        // If the next reported hit belongs to a weapon that this figure does not have, VerifyWeapon fires it with a temporary weapon.
        mAgent.VerifyWeapon(target);
        // The shot can kill a figure, and scripts that react to the death can end this state.
        if (!IsActive() || !mAgent.MainWeapon.IsReadyFire(dt)) return;
        mAgent.MainWeapon.ResetAttackInterval();
        // Use AttackTarget, because it is null if the shot of VerifyWeapon has killed the target. Then Fire does nothing.
        mAgent.MainWeapon.Fire(mAgent.AttackTarget);
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        // The building does not fire any more, so apply the hits that still wait for a shot.
        mAgent.m_damageMgr.Clear();
    }
}
