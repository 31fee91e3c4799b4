namespace Trelm.Battle;

/// <summary>Weapons, shots and targets.</summary>
public partial class InstancedCombatUnit
{
    /// <summary>A weapon id that stands for the army's configured weapon of the requested type, main or secondary.</summary>
    internal const uint FromArmyConfiguration = 0;

    public UnitWeapon MainWeapon = null!, SecondaryWeapon = null!;

    /// <summary>Queue of the hits that the server has reported for this attacker and that have not been shown yet.</summary>
    public DamageMgr m_damageMgr = null!;

    /// <summary>The box in which shots hit a vehicle. Null for all figures without a hull.</summary>
    public CombatUnitBoxInstanced? unitBoundBox;

    /// <summary>
    /// True for a figure that deals area damage. Only scripts set this value. The client clears it when the figure gets a new target.
    /// </summary>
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

    /// <summary>Takes a weapon from the pool and initialises it as the main or secondary weapon.</summary>
    /// <param name="weaponType">An <see cref="EWeaponDataType"/>.</param>
    /// <param name="weaponId">Id of the weapon's configuration, or <see cref="FromArmyConfiguration"/>.</param>
    public void InitWeapon(int weaponType, uint weaponId)
    {
        var weapon = EntityAdminUtil.Cache.Get<UnitWeapon>();
        if (weaponType == (int)EWeaponDataType.E_MainWeapon) MainWeapon = weapon;
        else SecondaryWeapon = weapon;
        weapon.Init(this, (EWeaponDataType)weaponType, weaponId);
    }

    /// <summary>
    /// Changes one weapon per call: the main weapon if its id is new, or else the secondary weapon. If both ids are new, call this method
    /// twice.
    /// </summary>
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
    /// Returns true if this figure has the weapon of the next hit that the server has reported, or if there is no such hit. Without this
    /// weapon, the figure would never fire the shot for the hit, so this method fires it at once with a temporary weapon.
    /// </summary>
    public bool VerifyWeapon(InstancedCombatUnit target)
    {
        if (m_damageMgr.Peek() is not { } nextHit) return true;
        var isOwnWeapon = nextHit.weaponId == MainWeapon.m_data.id || nextHit.weaponId == SecondaryWeapon.m_data.id;
        if (isOwnWeapon) return true;

        var cache = EntityAdminUtil.Cache;
        var temporaryWeapon = cache.Get<UnitWeapon>();
        // With this type, the shot starts at the muzzle of the main weapon.
        temporaryWeapon.Init(this, EWeaponDataType.E_MainWeapon, nextHit.weaponId);
        temporaryWeapon.Fire(target);
        cache.Push(temporaryWeapon);
        // The shot takes the hit out of the queue only if it was fired at the target of this hit. Otherwise apply the hit now, because the
        // same shot would be fired again in each frame. m_damageMgr is null if scripts that react to a death have released this figure.
        if (m_damageMgr?.Peek() == nextHit) m_damageMgr.SettleNext();
        return false;
    }

    // AnimationSystem calls the following four methods at certain times of the firing clips.

    /// <summary>
    /// Fires the main weapon, and then chooses the next target. Called at the moment of the firing clip at which the shot is seen.
    /// </summary>
    public void PlayFirePerform()
    {
        if (IsAlive && m_character is not null)
        {
            fReloadingPastTime = 0f;
            Fire(MainWeapon);
        }
        // Choose the next target. This also applies hits that no shot can show any more, for example because their target has died.
        SearchEnemy();
        _animationSystem?.SetIsFire(false);
    }

    /// <summary>
    /// Fires the secondary weapon, and then chooses the next target. Called at the moment of the firing clip at which the shot is seen.
    /// </summary>
    public void PlaySecondaryFirePerform()
    {
        if (IsAlive && m_character is not null) Fire(SecondaryWeapon);
        // Choose the next target. This also applies hits that no shot can show any more, for example because their target has died.
        SearchEnemy();
        _animationSystem?.SetIsSecondaryWeaponFire(false);
    }

    /// <summary>Called when the firing clip of the main weapon has ended.</summary>
    public void MainWeaponFireEnd()
    {
        _animationSystem?.SetIsFire(false);
        TrySetAttachedCombatUnitsIsFire(false);
    }

    /// <summary>Called when the firing clip of the secondary weapon has ended.</summary>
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

    /// <summary>
    /// Chooses the current target and returns it: the target of the next reported hit, or else the target that the server has chosen.
    /// Reported hits that need no shot, for example because their target is already dead, are applied at once. This can run scripts.
    /// </summary>
    public virtual InstancedCombatUnit? SearchEnemy()
    {
        var target = m_damageMgr?.GetTarget();
        if (target is not { IsAlive: true }) target = GetValidServerTarget();
        m_attackTarget = target;
        return target;
    }

    /// <summary>Sets how long the figure has to wait before its first shot in a battle.</summary>
    public void SetBattleEnterTime(float seconds)
    {
        TotalBattleEnterTime = seconds;
        CurBattleEnterTime = seconds;
    }

    public void UpdateBattleEnterTime(float dt)
    {
        if (IsInBattleEnterTime()) CurBattleEnterTime -= dt;
    }

    /// <summary>Returns true while the figure may not fire yet because the battle has just begun.</summary>
    public bool IsInBattleEnterTime() => CurBattleEnterTime > 0f;

    public void UpdateHeadBarReloading(float dt) => fReloadingPastTime += dt;
    public void ClearHeadBarReloading() => fReloadingPastTime = 0f;

    /// <summary>Returns true when the health bar of the troop may show how far this figure has reloaded.</summary>
    public virtual bool IsHeadBarReloadingActive() => false;

    /// <summary>
    /// Returns the target that the server has chosen. If this target is dead or has become an ally, it is cleared, and the result is null.
    /// </summary>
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
