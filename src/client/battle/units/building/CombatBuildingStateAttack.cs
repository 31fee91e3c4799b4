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
        // VerifyWeapon fires a shot itself if the next reported hit belongs to a weapon that the building does not have.
        mAgent.VerifyWeapon(target);
        // The shot of VerifyWeapon can kill a figure, and scripts that react to the death can end this state.
        if (!IsActive() || !mAgent.MainWeapon.IsReadyFire(dt)) return;
        mAgent.MainWeapon.ResetAttackInterval();
        // If the shot of VerifyWeapon has killed the target, AttackTarget is null, and Fire does nothing.
        mAgent.MainWeapon.Fire(mAgent.AttackTarget);
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        // Each reported hit waits until the building fires the shot for it. The building stops firing now, so apply the waiting hits at
        // once.
        mAgent.m_damageMgr.Clear();
    }
}
