namespace Trelm.Battle;

/// <summary>Weapons, shots and targets.</summary>
public partial class InstancedCombatUnit
{
    public UnitWeapon MainWeapon = null!, SecondaryWeapon = null!;

    /// <summary>Queue of the hits that the server has reported for this attacker and that have not been shown yet.</summary>
    public DamageMgr m_damageMgr = null!;

    /// <summary>The box in which shots hit a vehicle. Null for all figures without a hull.</summary>
    public CombatUnitBoxInstanced? unitBoundBox;

    public bool IsAoe;

    /// <summary>Seconds since the last shot of the main weapon.</summary>
    public float fReloadingPastTime;

    /// <summary>Seconds between the beginning of a battle and the first shot.</summary>
    public float TotalBattleEnterTime;

    /// <summary>The part of <see cref="TotalBattleEnterTime"/> that is left.</summary>
    public float CurBattleEnterTime;

    internal InstancedCombatUnit? m_attackTarget;

    /// <summary>Ids of the target that the server has chosen. All are 0 if there is none.</summary>
    internal uint _serverAttackTargetOwnerId, _serverAttackTargetUniqueId, _serverAttackTargetUnitId;

    /// <summary>The current target. Null if there is none, or if the target has died.</summary>
    public InstancedCombatUnit? AttackTarget
    {
        get
        {
            if (m_attackTarget is { IsAlive: false }) m_attackTarget = null;
            return m_attackTarget;
        }
    }

    /// <param name="weaponType">An <see cref="EWeaponDataType"/>.</param>
    public void InitWeapon(int weaponType, uint weaponId)
    {
        var weapon = EntityAdminUtil.Cache.Get<UnitWeapon>();
        if (weaponType == (int)EWeaponDataType.E_MainWeapon) MainWeapon = weapon;
        else SecondaryWeapon = weapon;
        weapon.Init(this, (EWeaponDataType)weaponType, weaponId);
    }

    /// <summary>Replaces weapons whose ids have changed. Each call replaces only one weapon, the main weapon first.</summary>
    public void ReplaceWeapon(uint mainId, uint secondaryId)
    {
        var isMainWeaponNew = MainWeapon.m_data.id != mainId;
        var weapon = isMainWeaponNew ? MainWeapon : SecondaryWeapon;
        var weaponId = isMainWeaponNew ? mainId : secondaryId;
        if (weapon.m_data.id == weaponId) return;
        weapon.SetData(weaponId);
        weapon.InitMaxClipCapacity();
    }

    /// <summary>
    /// Checks whether the next reported hit belongs to a weapon of this figure. If not, this method fires that shot at once, with a
    /// temporary weapon, and returns false.
    /// </summary>
    public bool VerifyWeapon(InstancedCombatUnit target)
    {
        if (m_damageMgr.Peek() is not { } nextHit) return true;
        var isOwnWeapon = nextHit.weaponId == MainWeapon.m_data.id || nextHit.weaponId == SecondaryWeapon.m_data.id;
        if (isOwnWeapon) return true;

        var cache = EntityAdminUtil.Cache;
        var temporaryWeapon = cache.Get<UnitWeapon>();
        temporaryWeapon.Init(this, EWeaponDataType.E_MainWeapon, nextHit.weaponId);
        temporaryWeapon.Fire(target);
        cache.Push(temporaryWeapon);
        // If the shot has not taken the hit out of the queue, apply the hit now. Otherwise the same shot would be fired again in each
        // frame.
        if (m_damageMgr?.Peek() == nextHit) m_damageMgr.SettleNext();
        return false;
    }

    // The following four methods are called by events in the animation clips.

    public void PlayFirePerform()
    {
        if (IsAlive && m_character is not null)
        {
            fReloadingPastTime = 0f;
            Fire(MainWeapon);
        }
        SearchEnemy();
        _animationSystem?.SetIsFire(false);
    }

    public void PlaySecondaryFirePerform()
    {
        if (IsAlive && m_character is not null) Fire(SecondaryWeapon);
        SearchEnemy();
        _animationSystem?.SetIsSecondaryWeaponFire(false);
    }

    public void MainWeaponFireEnd()
    {
        _animationSystem?.SetIsFire(false);
        TrySetAttachedCombatUnitsIsFire(false);
    }

    public virtual void SecondaryWeaponFireEnd()
    {
        _animationSystem?.SetIsSecondaryWeaponFire(false);
        TrySetAttachedCombatUnitsIsFire(false);
    }

    public bool IsHaveAttackTarget() => AttackTarget is not null;
    public void SetAttackTarget(InstancedCombatUnit? unit) => m_attackTarget = unit;

    public void SetServerAttackTarget(InstancedCombatUnit? unit)
    {
        _serverAttackTargetOwnerId = unit?.ownerId ?? 0;
        _serverAttackTargetUniqueId = unit?.uniqueId ?? 0;
        _serverAttackTargetUnitId = unit?.id ?? 0;
    }

    public InstancedCombatUnit? GetServerAttackTarget() =>
        MapUnitUtil.GetInstancedCombatById(_serverAttackTargetOwnerId, _serverAttackTargetUniqueId, _serverAttackTargetUnitId);

    /// <summary>Selects the target of the next reported hit, or else the target that the server has chosen.</summary>
    public virtual InstancedCombatUnit? SearchEnemy()
    {
        var target = m_damageMgr?.GetTarget();
        if (target is not { IsAlive: true }) target = GetValidServerTarget();
        m_attackTarget = target;
        return target;
    }

    public void SetBattleEnterTime(float seconds)
    {
        TotalBattleEnterTime = seconds;
        CurBattleEnterTime = seconds;
    }
    public void UpdateBattleEnterTime(float dt)
    {
        if (IsInBattleEnterTime()) CurBattleEnterTime -= dt;
    }

    public bool IsInBattleEnterTime() => CurBattleEnterTime > 0f;

    public void UpdateHeadBarReloading(float dt) => fReloadingPastTime += dt;
    public void ClearHeadBarReloading() => fReloadingPastTime = 0f;

    /// <summary>True when the health bar of the troop may show how far this figure has reloaded.</summary>
    public virtual bool IsHeadBarReloadingActive() => false;

    /// <summary>Returns the target that the server has chosen, or forgets it if it is dead or has become an ally.</summary>
    InstancedCombatUnit? GetValidServerTarget()
    {
        if (GetServerAttackTarget() is not { } target) return null;
        var isValid = target.IsAlive && !MapUnitUtil.IsAlliance(target._guildId, _guildId);
        if (isValid) return target;
        SetServerAttackTarget(null);
        return null;
    }

    void Fire(UnitWeapon weapon)
    {
        weapon.Fire(AttackTarget);
        if (DataCacheUtil.GetCombatUnitWeaponSoundPath(m_armyMeshId) is not { Length: > 0 } sound) return;
        BattleStage.Sounds?.Play3D(sound, this, isLoop: false);
    }
}
