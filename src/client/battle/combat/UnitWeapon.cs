using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Battle;

/// <summary>A weapon of a figure. Its animation triggers each shot, and the events from the server tell whether the shot hits.</summary>
public sealed class UnitWeapon : IWeapon
{
    public InstancedCombatUnit m_unit = null!;
    public EWeaponDataType m_weaponType;
    public WeaponData m_data = WeaponData.DefaultVal;

    bool _isReloadingNow;

    /// <summary>Seconds until the next shot. Not used when <see cref="IsPacedByServer"/> is true.</summary>
    float _attackInterval;

    /// <summary>Index of the muzzle that fires next.</summary>
    int _curFirePointIndex;

    /// <summary>True when the server reports each single shot, which it does for weapons that reload after every shot.</summary>
    bool IsPacedByServer => m_data.clipCapacity == 1;

    /// <summary>True when the next reported event is for this weapon.</summary>
    bool HasEvent => m_unit.m_damageMgr?.Peek()?.weaponId == m_data.id;

    int FirePointSlot => m_weaponType == EWeaponDataType.E_MainWeapon
        ? (int)ECombatUnitDummyPointSlot.FirePoint + _curFirePointIndex : (int)ECombatUnitDummyPointSlot.SecondaryWeaponPoint;

    /// <summary>Prepares the weapon for a figure.</summary>
    /// <param name="weaponId">Id of the weapon, or 0 for the one that the army has.</param>
    public void Init(InstancedCombatUnit unit, EWeaponDataType weaponType, uint weaponId)
    {
        m_unit = unit;
        m_weaponType = weaponType;
        if (weaponId == 0) weaponId = unit.ArmyDataProxy?.GetWeaponId(weaponType) ?? 0;
        SetData(weaponId);
    }

    public void SetData(uint weaponId)
    {
        m_data = DataCacheUtil.TryGetWeaponData(weaponId) ?? WeaponData.DefaultVal;
        _curFirePointIndex = 0;
    }

    /// <summary>Fires one shot.</summary>
    /// <param name="target">The figure to shoot at. With null nothing happens.</param>
    public void Fire(InstancedCombatUnit? target)
    {
        if (target is null) return;
        var attacker = m_unit;
        var weapon = m_data;
        var data = attacker.m_damageMgr?.TryDequeue(weapon.id, target.ownerId, target.uniqueId, target.id);
        var isShock = MapUnitUtil.IsSelfOwned(target.ownerId) || MapUnitUtil.IsSelfOwned(attacker.ownerId);
        var killType = InstancedCombatUnit.GetKillType(weapon.IsFry, isShock, weapon.EDamageNumType);
        var hasProjectile = false;
        if (!IsUnseen(target))
        {
            ShowShot();
            hasProjectile = UseBullet(weapon.BulletType, attacker, target, data);
            if (!hasProjectile) ShowImpact(target, data is { IsHit: true });
            var nextFirePointIndex = _curFirePointIndex + 1;
            _curFirePointIndex = nextFirePointIndex < weapon.FirePointNum ? nextFirePointIndex : 0;
        }
        // A projectile has copied the event and applies it on arrival. Without one the shot hits at once.
        if (!hasProjectile) DamageMgr.Damage(attacker, target, data, killType);
        EntityAdminUtil.Cache.Push(data);
    }

    /// <summary>
    /// Launches a projectile, which applies the damage when it arrives. Returns false when this type of bullet has no projectile.
    /// </summary>
    public bool UseBullet(int bulletType, InstancedCombatUnit attacker, InstancedCombatUnit target, DamageMgr.DamageData? data) =>
        BaseBullet.Launch(bulletType, this, attacker, target, data);

    /// <summary>
    /// True when the next shot is due. Must be called once per update, because each call counts down the time until the shot.
    /// </summary>
    public bool IsReadyFire(float dt)
    {
        if (m_data.id == 0) return false;
        if (IsPacedByServer) return HasEvent;
        _attackInterval -= dt;
        return _attackInterval <= 0f && !_isReloadingNow;
    }

    public void ResetAttackInterval() => _attackInterval = m_data.shootInterval;

    public bool IsReloadingWeapon() => m_data.id == 0 || (IsPacedByServer ? !HasEvent : _isReloadingNow);

    /// <summary>Loads the weapon at the start of a fight.</summary>
    public void InitMaxClipCapacity()
    {
        if (m_data.id != 0) _isReloadingNow = false;
    }

    public void SetReloading(bool isReloading) => _isReloadingNow = isReloading;
    public bool GetReloading() => _isReloadingNow;

    /// <summary>
    /// True when the troop's bar may show the time for reloading: always for a weapon with a single shot, otherwise only while it reloads.
    /// </summary>
    public bool IsKatyushaReloading() => m_data.id == 0 || IsPacedByServer || _isReloadingNow;

    public WeaponData GetWeaponData() => m_data;
    public Vector3 GetCurFirePointPos() => m_unit.GetDummyPointPos(FirePointSlot);
    public Quaternion GetCurFirePointRot() => m_unit.GetDummyPointRot(FirePointSlot);

    /// <summary>True when the player would not see the shot, so that its effects can be left out.</summary>
    bool IsUnseen(InstancedCombatUnit target)
    {
        var isBuilding = m_unit.uType == ECombatUnitType.Building;
        if (!isBuilding && m_unit.Troop is null) return true;

        var isAnyVisible = m_unit.isDraw || target.isDraw || isBuilding || target.uType == ECombatUnitType.Building;
        // Figures in a garrison or bunker are hidden, but their shots are not.
        var isAnySheltered = m_unit.isInGarrison || target.isInGarrison || m_unit.isFxForcedDraw || target.isFxForcedDraw;
        if (!isAnyVisible && !isAnySheltered) return true;

        // From this height, only the leader of a troop is drawn.
        return CamLayerUtil.CurLayer == CamLayerUtil.Layer3 && !m_unit.isTroopLeader;
    }

    void ShowShot()
    {
        ResourcesUtil.SpawnFromResId(m_data.MuzzleFlashFxResId, null, GetCurFirePointPos(), GetCurFirePointRot(), m_unit.FxScale);
        if (m_unit.uType is ECombatUnitType.Tank or ECombatUnitType.TankDestroyer or ECombatUnitType.Artillery)
        {
            var smokeResId = m_unit.MeshDataProxy.DicFireSmokeFxResId?.GetValueOrDefault(AreaUtil.Biome);
            ResourcesUtil.SpawnFromResId(smokeResId, null, m_unit.m_position, m_unit.rotation, m_unit.FxScale);
        }

        if (m_unit.Troop?.troopAudioMgr is not { } sounds) return;
        var playsSingleShot = m_data.AudioSingleFire.Length > 0 && sounds.GetAttackNum() < m_data.NumLimitGroupAudio;
        if (playsSingleShot) BattleStage.Sounds?.Play3D(m_data.AudioSingleFire, m_unit.m_position);
        if (m_data.AudioGroupFire.Length > 0) sounds.AddAttack(m_data.AudioGroupFire, m_unit.id);
    }

    /// <summary>Shows the impact of a shot that has no projectile.</summary>
    void ShowImpact(InstancedCombatUnit target, bool isHit)
    {
        if (!isHit)
        {
            ShowMiss(target);
            return;
        }
        if (target.uType == ECombatUnitType.Humanoid)
        {
            var isInBunker = target.Troop is { isInfantryBunker: true };
            ShowHit(target, isInBunker ? m_data.BunkerHurtResId : m_data.HumoidHurtResId);
            return;
        }
        if (target.uType == ECombatUnitType.Building && m_data.VehicleHurtResId.Length > 0)
        {
            var hurtPoint = target.GetBuildingHurtTrans(m_unit.areaId, (int)ECombatUnitDummyPointSlot.HurtPoint);
            var rotation = RotationTowards(target) * hurtPoint.rotation;
            ResourcesUtil.SpawnFromResId(m_data.BuildingHurtResId, null, hurtPoint.position, rotation, target.FxScale);
            ShowTrail(hurtPoint.position);
            return;
        }
        ShowHit(target, m_data.VehicleHurtResId);
    }

    void ShowHit(InstancedCombatUnit target, string resId)
    {
        const int HurtPoint = (int)ECombatUnitDummyPointSlot.HurtPoint;
        if (resId.Length > 0)
        {
            var position = target.GetDummyPointPos(HurtPoint);
            var rotation = RotationTowards(target) * target.GetDummyPointRot(HurtPoint);
            ResourcesUtil.SpawnFromResId(resId, null, position, rotation, target.FxScale);
        }
        ShowTrail(target.m_position);
    }

    void ShowMiss(InstancedCombatUnit target)
    {
        if (m_data.DicGroundHitDirtFxResId.GetValueOrDefault(AreaUtil.Biome) is not { Length: > 0 } dirtResId) return;
        var position = target.uType == ECombatUnitType.Building
            ? target.GetBuildingHurtTrans(m_unit.areaId, (int)ECombatUnitDummyPointSlot.BuildingHurtMiss).position
            : target.m_position + ChooseMissOffset(target);
        ResourcesUtil.SpawnFromResId(dirtResId, null, position, Quaternion.Identity, m_unit.FxScale);
        ShowTrail(position);
        ResourcesUtil.SpawnFromResId(m_data.CraterFxResId, null, position, Quaternion.Identity, m_unit.FxScale);
    }

    /// <summary>
    /// A random offset from the target for a shot that misses, never behind the attacker. A soldier remembers it, to fall in the right
    /// direction.
    /// </summary>
    Vector3 ChooseMissOffset(InstancedCombatUnit target)
    {
        var toTarget = target.m_position - m_unit.m_position;
        var direction = toTarget.Normalised();
        var farthestShort = MathF.Min(toTarget.Length(), m_data.HitGroundMissLength);
        var along = RandTool.RandRangeFloat(-farthestShort, m_data.HitGroundMissLength);
        var across = RandTool.RandRangeFloat(-m_data.HitGroundMissWidth, m_data.HitGroundMissWidth);
        var offset = direction * along + Vector3.Cross(direction, Vector3.UnitY) * across;
        if (target is InstancedInfantry soldier) soldier.m_shellPos = offset;
        return offset;
    }

    void ShowTrail(Vector3 end)
    {
        if (m_data.BulletTrailResId.Length == 0) return;
        var start = GetCurFirePointPos();
        var length = Vector2.Distance(start.XZ(), end.XZ());
        ResourcesUtil.SpawnFromResId(m_data.BulletTrailResId, null, start, Rotation.Look(end - start), new Vector3(1f, 1f, length));
    }

    Quaternion RotationTowards(InstancedCombatUnit target) =>
        Rotation.Look((target.m_position - m_unit.m_position) with { Y = 0f });
}
