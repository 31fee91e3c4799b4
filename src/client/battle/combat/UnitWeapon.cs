using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Battle;

/// <summary>A figure's weapon. It fires when a clip says so, and hits what the server has said.</summary>
public sealed class UnitWeapon : IWeapon
{
    public InstancedCombatUnit m_unit = null!;
    public EWeaponDataType m_weaponType;
    public WeaponData m_data = WeaponData.DefaultVal;

    bool _isReloadingNow;

    /// <summary>Seconds until the next shot of a weapon with many.</summary>
    float _attackInterval;

    /// <summary>Which of its muzzles fires next.</summary>
    int _curFirePointIndex;

    /// <summary>The server has every single shot of it.</summary>
    bool IsPacedByServer => m_data.clipCapacity == 1;

    /// <summary>The next event is for this weapon.</summary>
    bool HasEvent => m_unit.m_damageMgr?.Peek()?.weaponId == m_data.id;

    int FirePointSlot => m_weaponType == EWeaponDataType.E_MainWeapon
        ? (int)ECombatUnitDummyPointSlot.FirePoint + _curFirePointIndex : (int)ECombatUnitDummyPointSlot.SecondaryWeaponPoint;

    /// <param name="weaponId">0 for the one that the army has.</param>
    public void Init(InstancedCombatUnit unit, EWeaponDataType weaponType, uint weaponId)
    {
        (m_unit, m_weaponType) = (unit, weaponType);
        SetData(weaponId == 0 ? unit.ArmyDataProxy?.GetWeaponId(weaponType) ?? 0 : weaponId);
    }

    public void SetData(uint weaponId) => (m_data, _curFirePointIndex) = (DataCacheUtil.TryGetWeaponData(weaponId) ?? WeaponData.DefaultVal, 0);

    /// <summary>One shot.</summary>
    /// <param name="target">Without one nothing happens.</param>
    public void Fire(InstancedCombatUnit? target)
    {
        if (target is null) return;
        var (owner, weapon) = (m_unit, m_data);
        var data = owner.m_damageMgr?.TryDequeue(weapon.id, target.ownerId, target.uniqueId, target.id);
        var isShock = MapUnitUtil.IsSelfOwned(target.ownerId) || MapUnitUtil.IsSelfOwned(owner.ownerId);
        var killType = InstancedCombatUnit.GetKillType(weapon.IsFry, isShock, weapon.EDamageNumType);
        if (!IsUnseen(target))
        {
            ShowShot();
            var isFlying = UseBullet(weapon.BulletType, owner, target, data);
            if (!isFlying) ShowImpact(target, data is { IsHit: true });
            _curFirePointIndex = _curFirePointIndex + 1 < weapon.FirePointNum ? _curFirePointIndex + 1 : 0;
            if (isFlying)
            {
                EntityAdminUtil.Cache.Push(data);
                return;
            }
        }
        DamageMgr.Damage(owner, target, data, killType);
        EntityAdminUtil.Cache.Push(data);
    }

    /// <summary>Hands the shot to a projectile, which then brings the damage; false where the kind has none.</summary>
    public bool UseBullet(int bulletType, InstancedCombatUnit attacker, InstancedCombatUnit target, DamageMgr.DamageData? data) =>
        BaseBullet.Launch(bulletType, this, attacker, target, data);

    /// <summary>Whether the next shot is due; every call takes the time off the interval.</summary>
    public bool IsReadyFire(float dt)
    {
        if (m_data.id == 0) return false;
        if (IsPacedByServer) return HasEvent;
        _attackInterval -= dt;
        return _attackInterval <= 0f && !_isReloadingNow;
    }

    public void ResetAttackInterval() => _attackInterval = m_data.shootInterval;

    public bool IsReloadingWeapon() => m_data.id == 0 || (IsPacedByServer ? !HasEvent : _isReloadingNow);

    /// <summary>The figure begins to fight: its weapon is loaded.</summary>
    public void InitMaxClipCapacity()
    {
        if (m_data.id != 0) _isReloadingNow = false;
    }

    public void SetReloading(bool isReloading) => _isReloadingNow = isReloading;
    public bool GetReloading() => _isReloadingNow;

    /// <summary>For the bar of a troop whose weapons have many shots.</summary>
    public bool IsKatyushaReloading() => m_data.id == 0 || IsPacedByServer || _isReloadingNow;

    public WeaponData GetWeaponData() => m_data;
    public Vector3 GetCurFirePointPos() => m_unit.GetDummyPointPos(FirePointSlot);
    public Quaternion GetCurFirePointRot() => m_unit.GetDummyPointRot(FirePointSlot);

    /// <summary>Nobody would see the shot.</summary>
    bool IsUnseen(InstancedCombatUnit target)
    {
        var isBuilding = m_unit.uType == ECombatUnitType.Building;
        if (!isBuilding && m_unit.Troop is null) return true;
        var isAnySeen = m_unit.isDraw || target.isDraw || isBuilding || target.uType == ECombatUnitType.Building
            || m_unit.isInGarrison || target.isInGarrison || m_unit.isFxForcedDraw || target.isFxForcedDraw;
        return !isAnySeen || CamLayerUtil.CurLayer == CamLayerUtil.Layer3 && !m_unit.isTroopLeader;
    }

    void ShowShot()
    {
        ResourcesUtil.SpawnFromResId(m_data.MuzzleFlashFxResId, null, GetCurFirePointPos(), GetCurFirePointRot(), m_unit.FxScale);
        if (m_unit.uType is ECombatUnitType.Tank or ECombatUnitType.TankDestroyer or ECombatUnitType.Artillery)
            ResourcesUtil.SpawnFromResId(m_unit.MeshDataProxy.DicFireSmokeFxResId?.GetValueOrDefault(AreaUtil.Biome), null, m_unit.m_position, m_unit.rotation, m_unit.FxScale);

        if (m_unit.Troop?.troopAudioMgr is not { } sounds) return;
        if (m_data.AudioSingleFire.Length > 0 && sounds.GetAttackNum() < m_data.NumLimitGroupAudio) BattleStage.Sounds?.Play3D(m_data.AudioSingleFire, m_unit.m_position);
        if (m_data.AudioGroupFire.Length > 0) sounds.AddAttack(m_data.AudioGroupFire, m_unit.id);
    }

    /// <summary>What a shot without a projectile does where it lands.</summary>
    void ShowImpact(InstancedCombatUnit target, bool isHit)
    {
        if (!isHit) ShowMiss(target);
        else if (target.uType == ECombatUnitType.Humanoid) ShowHit(target, target.Troop is { isInfantryBunker: true } ? m_data.BunkerHurtResId : m_data.HumoidHurtResId);
        else if (target.uType == ECombatUnitType.Building && m_data.VehicleHurtResId.Length > 0)
        {
            var place = target.GetBuildingHurtTrans(m_unit.areaId, (int)ECombatUnitDummyPointSlot.HurtPoint);
            ResourcesUtil.SpawnFromResId(m_data.BuildingHurtResId, null, place.position, AimAt(target) * place.rotation, target.FxScale);
            ShowTrail(place.position);
        }
        else ShowHit(target, m_data.VehicleHurtResId);
    }

    void ShowHit(InstancedCombatUnit target, string resId)
    {
        const int HurtPoint = (int)ECombatUnitDummyPointSlot.HurtPoint;
        if (resId.Length > 0) ResourcesUtil.SpawnFromResId(resId, null, target.GetDummyPointPos(HurtPoint), AimAt(target) * target.GetDummyPointRot(HurtPoint), target.FxScale);
        ShowTrail(target.m_position);
    }

    void ShowMiss(InstancedCombatUnit target)
    {
        if (m_data.DicGroundHitDirtFxResId.GetValueOrDefault(AreaUtil.Biome) is not { Length: > 0 } dirt) return;
        var place = target.uType == ECombatUnitType.Building
            ? target.GetBuildingHurtTrans(m_unit.areaId, (int)ECombatUnitDummyPointSlot.BuildingHurtMiss).position : target.m_position + StrayFrom(target);
        ResourcesUtil.SpawnFromResId(dirt, null, place, Quaternion.Identity, m_unit.FxScale);
        ShowTrail(place);
        ResourcesUtil.SpawnFromResId(m_data.CraterFxResId, null, place, Quaternion.Identity, m_unit.FxScale);
    }

    /// <summary>Never behind the shooter, rather too far than too short.</summary>
    Vector3 StrayFrom(InstancedCombatUnit target)
    {
        var way = target.m_position - m_unit.m_position;
        var direction = way.Normalised();
        var along = RandTool.RandRangeFloat(-MathF.Min(way.Length(), m_data.HitGroundMissLength), m_data.HitGroundMissLength);
        var across = RandTool.RandRangeFloat(-m_data.HitGroundMissWidth, m_data.HitGroundMissWidth);
        var offset = direction * along + Vector3.Cross(direction, Vector3.UnitY) * across;
        if (target is InstancedInfantry soldier) soldier.m_shellPos = offset;
        return offset;
    }

    void ShowTrail(Vector3 end)
    {
        if (m_data.BulletTrailResId.Length == 0) return;
        var start = GetCurFirePointPos();
        ResourcesUtil.SpawnFromResId(m_data.BulletTrailResId, null, start, Rotation.Look(end - start), new Vector3(1f, 1f, Vector2.Distance(start.XZ(), end.XZ())));
    }

    Quaternion AimAt(InstancedCombatUnit target) => Rotation.Look((target.m_position - m_unit.m_position) with { Y = 0f });
}
