using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Battle;

/// <summary>
/// A weapon of a figure. An event in the figure's animation triggers each shot, and <see cref="DamageMgr"/> knows whether the server has
/// reported a hit for it.
/// </summary>
public sealed class UnitWeapon : IWeapon
{
    public InstancedCombatUnit m_unit = null!;
    public EWeaponDataType m_weaponType;
    public WeaponData m_data = WeaponData.DefaultVal;

    bool _isReloadingNow;

    /// <summary>Seconds until the next shot. This is not used when <see cref="IsPacedByServer"/> is true.</summary>
    float _attackInterval;

    /// <summary>Index of the muzzle that fires next.</summary>
    int _curFirePointIndex;

    /// <summary>
    /// True for a weapon that reloads after every shot. The server reports each of its shots, so the weapon waits for these reports instead
    /// of measuring the time itself.
    /// </summary>
    bool IsPacedByServer => m_data.clipCapacity == 1;

    /// <summary>True when the next reported event is for this weapon.</summary>
    bool HasEvent => m_unit.m_damageMgr?.Peek()?.weaponId == m_data.id;

    /// <summary>The muzzle that fires next, as a named point of the figure's mesh.</summary>
    int FirePointSlot => m_weaponType == EWeaponDataType.E_MainWeapon
        ? (int)ECombatUnitDummyPointSlot.FirePoint + _curFirePointIndex : (int)ECombatUnitDummyPointSlot.SecondaryWeaponPoint;

    /// <summary>Initialises a weapon from the pool.</summary>
    /// <param name="weaponId">Id of the weapon's configuration, or 0 for the weapon that all figures of this army have.</param>
    public void Init(InstancedCombatUnit unit, EWeaponDataType weaponType, uint weaponId)
    {
        m_unit = unit;
        m_weaponType = weaponType;
        if (weaponId == 0) weaponId = unit.ArmyDataProxy?.GetWeaponId(weaponType) ?? 0;
        SetData(weaponId);
    }

    /// <summary>Changes the weapon to another configuration.</summary>
    public void SetData(uint weaponId)
    {
        m_data = DataCacheUtil.TryGetWeaponData(weaponId) ?? WeaponData.DefaultVal;
        _curFirePointIndex = 0;
    }

    /// <summary>Fires one shot. If the server has reported a hit for it, the hit is applied when the shot arrives.</summary>
    /// <param name="target">The figure to shoot at. With null, nothing happens.</param>
    public void Fire(InstancedCombatUnit? target)
    {
        if (target is null) return;
        var attacker = m_unit;
        var weapon = m_data;
        var data = attacker.m_damageMgr?.TryDequeue(weapon.id, target.ownerId, target.uniqueId, target.id);
        // The camera shakes when a vehicle is destroyed, but only in a fight of the player.
        var isShock = MapUnitUtil.IsSelfOwned(target.ownerId) || MapUnitUtil.IsSelfOwned(attacker.ownerId);
        var isExplosive = weapon.IsFry;
        var killType = InstancedCombatUnit.GetKillType(isExplosive, isShock, weapon.EDamageNumType);
        var hasProjectile = false;
        if (!IsUnseen(target))
        {
            ShowShot();
            hasProjectile = UseBullet(weapon.BulletType, attacker, target, data);
            if (!hasProjectile) ShowImpact(target, data is { IsHit: true });
            var nextFirePointIndex = _curFirePointIndex + 1;
            _curFirePointIndex = nextFirePointIndex < weapon.FirePointNum ? nextFirePointIndex : 0;
        }
        // A projectile has copied the reported hit and applies it on arrival. Without a projectile, the shot hits at once.
        if (!hasProjectile) DamageMgr.Damage(attacker, target, data, killType);
        EntityAdminUtil.Cache.Push(data);
    }

    /// <summary>
    /// Launches a projectile, which applies the reported hit when it arrives. Returns false when bullets of this type have no projectile.
    /// </summary>
    public bool UseBullet(int bulletType, InstancedCombatUnit attacker, InstancedCombatUnit target, DamageMgr.DamageData? data) =>
        BaseBullet.Launch(bulletType, this, attacker, target, data);

    /// <summary>
    /// Returns true when the next shot is due. Call this method only once per update, because it also counts down the time until the shot.
    /// </summary>
    public bool IsReadyFire(float dt)
    {
        if (m_data.id == 0) return false;
        if (IsPacedByServer) return HasEvent;
        _attackInterval -= dt;
        return _attackInterval <= 0f && !_isReloadingNow;
    }

    /// <summary>Starts to count down the time until the next shot.</summary>
    public void ResetAttackInterval() => _attackInterval = m_data.shootInterval;

    /// <summary>
    /// Returns true when the weapon cannot fire now, because it is being reloaded or waits for the server's next report. A missing weapon,
    /// which has the id 0, can never fire.
    /// </summary>
    public bool IsReloadingWeapon() => m_data.id == 0 || (IsPacedByServer ? !HasEvent : _isReloadingNow);

    /// <summary>Makes the weapon loaded, as at the start of a fight.</summary>
    public void InitMaxClipCapacity()
    {
        if (m_data.id != 0) _isReloadingNow = false;
    }

    public void SetReloading(bool isReloading) => _isReloadingNow = isReloading;
    public bool GetReloading() => _isReloadingNow;

    /// <summary>
    /// Returns true when the troop's bar may show a countdown until the weapon is reloaded. A weapon that reloads after every shot always
    /// has a countdown, and so does a missing weapon (id 0). A weapon with several shots, such as a rocket launcher, has one only while it
    /// reloads.
    /// </summary>
    public bool IsKatyushaReloading() => m_data.id == 0 || IsPacedByServer || _isReloadingNow;

    public WeaponData GetWeaponData() => m_data;
    public Vector3 GetCurFirePointPos() => m_unit.GetDummyPointPos(FirePointSlot);
    public Quaternion GetCurFirePointRot() => m_unit.GetDummyPointRot(FirePointSlot);

    /// <summary>Returns true when the player could not see a shot at the target. Its effects are then left out.</summary>
    bool IsUnseen(InstancedCombatUnit target)
    {
        var isBuilding = m_unit.uType == ECombatUnitType.Building;
        // Only buildings fight without a troop. Any other figure loses its troop when it is released, and is not on the map any more.
        if (!isBuilding && m_unit.Troop is null) return true;

        var isAnyVisible = m_unit.isDraw || target.isDraw || isBuilding || target.uType == ECombatUnitType.Building;
        // Figures in a garrison or bunker are not drawn, but the shots that they fire or receive are.
        var isAnySheltered = m_unit.isInGarrison || target.isInGarrison || m_unit.isFxForcedDraw || target.isFxForcedDraw;
        if (!isAnyVisible && !isAnySheltered) return true;

        // At Layer3, only the leader of each troop is drawn, so show only its shots. At higher layers, no troop is drawn, and
        // isDraw is already false.
        return CamLayerUtil.CurLayer == CamLayerUtil.Layer3 && !m_unit.isTroopLeader;
    }

    /// <summary>Shows the muzzle flash and the smoke of a shot, and plays its sounds.</summary>
    void ShowShot()
    {
        ResourcesUtil.SpawnFromResId(m_data.MuzzleFlashFxResId, null, GetCurFirePointPos(), GetCurFirePointRot(), m_unit.FxScale);
        // The guns of these vehicles also raise smoke from the ground around them.
        if (m_unit.uType is ECombatUnitType.Tank or ECombatUnitType.TankDestroyer or ECombatUnitType.Artillery)
        {
            var smokeResId = m_unit.MeshDataProxy.DicFireSmokeFxResId?.GetValueOrDefault(AreaUtil.Biome);
            ResourcesUtil.SpawnFromResId(smokeResId, null, m_unit.m_position, m_unit.rotation, m_unit.FxScale);
        }

        if (m_unit.Troop?.troopAudioMgr is not { } sounds) return;
        // When many figures of a troop fire, one common sound replaces the sounds of the single shots.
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
        // An empty VehicleHurtResId switches off the hit effects on all hard targets: vehicles and buildings.
        if (target.uType == ECombatUnitType.Building && m_data.VehicleHurtResId.Length > 0)
        {
            var hurtPoint = target.GetBuildingHurtTrans(m_unit.areaId, (int)ECombatUnitDummyPointSlot.HurtPoint);
            var rotation = RotationTowards(target) * hurtPoint.rotation;
            ResourcesUtil.SpawnFromResId(m_data.BuildingHurtResId, null, hurtPoint.position, rotation, target.FxScale);
            ShowTrail(hurtPoint.position);
            return;
        }
        // If the weapon has no hit effect for vehicles, VehicleHurtResId is empty, and ShowHit shows only the line of the shot.
        ShowHit(target, m_data.VehicleHurtResId);
    }

    /// <summary>Shows a hit effect at the point of the target's mesh that is meant for it, and the line of the shot.</summary>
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

    /// <summary>Shows a shot that misses: dirt and a crater on the ground near the target.</summary>
    void ShowMiss(InstancedCombatUnit target)
    {
        // A weapon without a dirt effect for the current kind of ground shows no misses at all.
        if (m_data.DicGroundHitDirtFxResId.GetValueOrDefault(AreaUtil.Biome) is not { Length: > 0 } dirtResId) return;
        var position = target.uType == ECombatUnitType.Building
            ? target.GetBuildingHurtTrans(m_unit.areaId, (int)ECombatUnitDummyPointSlot.BuildingHurtMiss).position
            : target.m_position + ChooseMissOffset(target);
        ResourcesUtil.SpawnFromResId(dirtResId, null, position, Quaternion.Identity, m_unit.FxScale);
        ShowTrail(position);
        ResourcesUtil.SpawnFromResId(m_data.CraterFxResId, null, position, Quaternion.Identity, m_unit.FxScale);
    }

    /// <summary>
    /// Chooses where a shot that misses hits the ground, as a random offset from the target. The place is never behind the attacker. If the
    /// target is a soldier, the offset is also stored there, because an explosion that kills him can throw him in this direction.
    /// </summary>
    Vector3 ChooseMissOffset(InstancedCombatUnit target)
    {
        var toTarget = target.m_position - m_unit.m_position;
        var direction = toTarget.Normalised();
        // A shot that falls short must not land behind the attacker.
        var maxShortfall = MathF.Min(toTarget.Length(), m_data.HitGroundMissLength);
        var along = RandTool.RandRangeFloat(-maxShortfall, m_data.HitGroundMissLength);
        var across = RandTool.RandRangeFloat(-m_data.HitGroundMissWidth, m_data.HitGroundMissWidth);
        var offset = direction * along + Vector3.Cross(direction, Vector3.UnitY) * across;
        if (target is InstancedInfantry soldier) soldier.m_shellPos = offset;
        return offset;
    }

    /// <summary>Shows the line of a shot from the muzzle to its end point, by stretching an effect of length 1.</summary>
    void ShowTrail(Vector3 end)
    {
        if (m_data.BulletTrailResId.Length == 0) return;
        var start = GetCurFirePointPos();
        var length = Vector2.Distance(start.XZ(), end.XZ());
        ResourcesUtil.SpawnFromResId(m_data.BulletTrailResId, null, start, Rotation.Look(end - start), new Vector3(1f, 1f, length));
    }

    /// <summary>Returns the horizontal rotation that points from this figure to the target.</summary>
    Quaternion RotationTowards(InstancedCombatUnit target) =>
        Rotation.Look((target.m_position - m_unit.m_position) with { Y = 0f });
}
