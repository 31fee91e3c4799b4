namespace Trelm.Battle;

/// <summary>Weapons, shots and targets.</summary>
public partial class InstancedCombatUnit
{
    public UnitWeapon MainWeapon = null!, SecondaryWeapon = null!;

    /// <summary>What the server has reported of its shots.</summary>
    public DamageMgr m_damageMgr = null!;

    /// <summary>The hull that shots hit; only vehicles have one.</summary>
    public CombatUnitBoxInstanced? unitBoundBox;

    public bool IsAoe;

    /// <summary>Seconds since the last shot of the main weapon.</summary>
    public float fReloadingPastTime;

    /// <summary>Seconds until it may fire, when the battle begins.</summary>
    public float TotalBattleEnterTime, CurBattleEnterTime;

    internal InstancedCombatUnit? m_attackTarget;

    /// <summary>Whom the server chose; all 0 for nobody.</summary>
    internal uint _serverAttackTargetOwnerId, _serverAttackTargetUniqueId, _serverAttackTargetUnitId;

    /// <summary>Null for a dead one.</summary>
    public InstancedCombatUnit? AttackTarget => null;

    /// <param name="weaponType">An <see cref="EWeaponDataType"/>.</param>
    public void InitWeapon(int weaponType, uint weaponId) { }

    /// <summary>Changes one weapon a call: the main one first.</summary>
    public void ReplaceWeapon(uint mainId, uint secondaryId) { }

    /// <summary>Fires at once what its own weapons can't, and is false then.</summary>
    public bool VerifyWeapon(InstancedCombatUnit target) => true;

    // The clips' events call these.

    public void PlayFirePerform() { }
    public void PlaySecondaryFirePerform() { }
    public void MainWeaponFireEnd() { }
    public virtual void SecondaryWeaponFireEnd() { }

    public bool IsHaveAttackTarget() => AttackTarget is not null;
    public void SetAttackTarget(InstancedCombatUnit? unit) => m_attackTarget = unit;
    public void SetServerAttackTarget(InstancedCombatUnit? unit) { }
    public InstancedCombatUnit? GetServerAttackTarget() => null;

    /// <summary>Whom its next event means, else whom the server chose.</summary>
    public virtual InstancedCombatUnit? SearchEnemy() => null;

    public void SetBattleEnterTime(float seconds) => TotalBattleEnterTime = CurBattleEnterTime = seconds;
    public void UpdateBattleEnterTime(float dt) { }
    public bool IsInBattleEnterTime() => CurBattleEnterTime > 0f;

    public void UpdateHeadBarReloading(float dt) => fReloadingPastTime += dt;
    public void ClearHeadBarReloading() => fReloadingPastTime = 0f;

    /// <summary>The troop's bar may show how it reloads.</summary>
    public virtual bool IsHeadBarReloadingActive() => false;
}
