using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>A projectile in flight. The damage of its shot is applied when it arrives.</summary>
/// <remarks>
/// The flight follows real time, not game time. Its end point is chosen at the start: on the target for a hit, otherwise beside it.
/// </remarks>
public abstract class BaseBullet
{
    protected const int HurtPoint = (int)ECombatUnitDummyPointSlot.HurtPoint;

    /// <summary>Shots hit a bunker on the side of the attacker. This is the largest angle in degrees to either side.</summary>
    const float BunkerSide = 45f;

    /// <summary>Index of this projectile in <see cref="BulletSystem"/>, or -1 when it is not in flight.</summary>
    public int idxInList = -1;

    /// <summary>Seconds from the launch until the projectile arrives.</summary>
    protected float _durTime;

    /// <summary>Seconds from the launch until the trail has faded and the projectile is destroyed.</summary>
    protected float _destoryTime;
    protected Vector3 _startPos, _endPos;

    /// <summary>
    /// Record of the weapon at the time of the launch. The weapon itself may be reused by another figure before the projectile lands.
    /// </summary>
    protected WeaponData _weapon = WeaponData.DefaultVal;

    /// <summary>Scale of the projectile and of the effects on the ground.</summary>
    protected Vector3 _attackerFxScale;

    /// <summary>Scale of the effect on the target.</summary>
    protected Vector3 _targetFxScale;
    protected Quaternion _rotHurt, _rotation;
    protected string _resIdHurtFx = "";
    protected GameObject? _goBullet;
    protected bool isExplode;

    FigureRef _attacker, _target;

    /// <summary>A copy of the event that this shot applies, or null when the server has reported none.</summary>
    DamageMgr.DamageData? _damageData;
    BulletTrail? _bulletTrail;
    string _resIdGroudFx = "";
    float _beginTime;
    bool _isHurtFx, _isShock, isFlying, arrivesAtOnce;

    /// <summary>The types of projectiles. With <see cref="eNone"/> or an unknown type, a shot hits at once.</summary>
    public enum BulletType { eNone, eStraight, eParabola }

    /// <summary>True when the shot is a hit that the server has marked as heavy.</summary>
    protected bool IsBreakDown => _damageData is { isBreakDown: true };

    /// <summary>Launches a projectile of the given type. Returns false when the type has no projectile.</summary>
    /// <param name="data">The event for this shot, or null. It is copied, so the caller has to return it to the cache.</param>
    public static bool Launch(
        int bulletType, IWeapon weapon, InstancedCombatUnit attacker, InstancedCombatUnit target, DamageMgr.DamageData? data)
    {
        BaseBullet? bullet = (BulletType)bulletType switch
        {
            BulletType.eStraight => EntityAdminUtil.Cache.Get<BulletStraight>(),
            BulletType.eParabola => EntityAdminUtil.Cache.Get<BulletParabola>(),
            _ => null,
        };
        bullet?.OnInit(weapon, attacker, target, data);
        return bullet is not null;
    }

    /// <summary>Starts the flight.</summary>
    /// <param name="data">The event for this shot, or null. It is copied, so the caller has to return it to the cache.</param>
    public void OnInit(IWeapon weapon, InstancedCombatUnit attacker, InstancedCombatUnit target, DamageMgr.DamageData? data)
    {
        _attacker = new(attacker);
        _target = new(target);
        _weapon = weapon.GetWeaponData();
        _damageData = null;
        if (data is not null)
        {
            _damageData = EntityAdminUtil.Cache.Get<DamageMgr.DamageData>();
            _damageData.Copy(data);
        }
        isFlying = true;
        isExplode = false;
        EntityAdminUtil.MyEntityAdmin.bulletSystem.Add(this);

        _attackerFxScale = attacker.GetFxScale();
        _targetFxScale = target.scale;
        _isShock = MapUnitUtil.IsSelfOwned(attacker.ownerId) || MapUnitUtil.IsSelfOwned(target.ownerId);
        _resIdGroudFx = _weapon.DicGroundHitDirtFxResId.GetValueOrDefault(AreaUtil.Biome) ?? "";
        _resIdHurtFx = ChooseHurtEffect(target);
        _startPos = weapon.GetCurFirePointPos();
        _rotHurt = target.GetDummyPointRot(HurtPoint);
        _beginTime = Clock.RealTime;
        _endPos = data is { IsHit: true } ? HitPoint(attacker, target) : MissPoint(attacker, target);
        _durTime = Start();
        _destoryTime = _durTime;
        SpawnObject();
    }

    public void Update(float dt)
    {
        if (arrivesAtOnce)
        {
            Arrive();
            Destroy();
            return;
        }
        var time = Clock.RealTime - _beginTime;
        Fly(time);
        if (!isExplode && time > _durTime)
        {
            isExplode = true;
            Place(_endPos);
            Explode();
        }
        if (time > _destoryTime) Destroy();
    }

    /// <summary>Ends the flight at once. An event that was not applied yet is lost.</summary>
    public virtual void Destroy()
    {
        if (!isFlying) return;
        isFlying = false;
        EntityAdminUtil.MyEntityAdmin.bulletSystem.Remove(this);
        EntityAdminUtil.Cache.Push(_damageData);
        _bulletTrail?.SetActive(false);
        ResourcesUtil.DespawnGameObj(_goBullet, moveOutOfCamera: true, reparent: true);
        _damageData = null;
        _bulletTrail = null;
        _goBullet = null;
        Recycle();
    }

    /// <summary>Resource id of the effect for a hit on a vehicle.</summary>
    protected virtual string VehicleHurtFx => _weapon.VehicleHurtResId;

    /// <summary>Rotation of the effect on the target.</summary>
    protected abstract Quaternion HurtRotation { get; }

    /// <summary>
    /// Computes the flight from the start to the end point, and the rotation of the projectile. Returns the duration of the flight in
    /// seconds.
    /// </summary>
    protected abstract float Start();

    /// <summary>Updates the projectile. Called in every frame until it is destroyed, also after its arrival.</summary>
    protected abstract void Fly(float time);

    /// <summary>Returns the projectile to the pool of its type.</summary>
    protected abstract void Recycle();

    /// <summary>
    /// Finds the point where a shot hits a vehicle: near the point that the configuration gives, on the side of the attacker.
    /// </summary>
    protected virtual Vector3 VehiclePoint(InstancedCombatUnit attacker, InstancedCombatUnit target)
    {
        var hurtPoint = target.MeshDataProxy.DummyPointDatas?.GetValueOrDefault(HurtPoint) ?? CombatUnitDummyPoint.DefaultVal;
        var maxOffset = hurtPoint.randomOffset;
        var offsetX = maxOffset.X * RandTool.RandRangeFloat(-1f, 1f);
        var offsetY = maxOffset.Y * RandTool.RandRangeFloat(-1f, 1f);
        var offsetZ = maxOffset.Z * RandTool.RandRangeFloat(-1f, 1f);
        Vector3 offset = new(offsetX, offsetY, offsetZ);
        var hurtPos = target.GetDummyPointPos(HurtPoint);
        var leadsAwayFromAttacker = Vector3.Dot(hurtPos - _startPos, offset) > 0f;
        return leadsAwayFromAttacker ? hurtPos - offset : hurtPos + offset;
    }

    protected virtual Vector3 HitPoint(InstancedCombatUnit attacker, InstancedCombatUnit target)
    {
        _isHurtFx = true;
        if (target.uType is ECombatUnitType.Tank or ECombatUnitType.TankDestroyer) return VehiclePoint(attacker, target);
        if (target.Troop is { isInfantryBunker: true }) return BunkerPoint(attacker, target);
        if (target.uType == ECombatUnitType.Building)
        {
            var hurtPoint = target.GetBuildingHurtTrans(attacker.areaId, HurtPoint);
            _rotHurt = hurtPoint.rotation;
            return hurtPoint.position;
        }
        _isHurtFx = false;
        return target.positionXZPlane;
    }

    protected virtual Vector3 MissPoint(InstancedCombatUnit attacker, InstancedCombatUnit target)
    {
        _isHurtFx = false;
        return target.uType == ECombatUnitType.Building
            ? target.GetBuildingHurtTrans(attacker.areaId, (int)ECombatUnitDummyPointSlot.BuildingHurtMiss).position
            : Scatter(target.m_position, attacker, target);
    }

    /// <summary>Finds a random point near another one, along and across the line of fire, but never behind the attacker.</summary>
    protected Vector3 Scatter(Vector3 point, InstancedCombatUnit attacker, InstancedCombatUnit target)
    {
        _isHurtFx = false;
        var toTarget = target.m_position - attacker.m_position;
        var direction = toTarget.Normalised();
        var farthestShort = MathF.Min(toTarget.Length(), _weapon.HitGroundMissLength);
        var along = RandTool.RandRangeFloat(-farthestShort, _weapon.HitGroundMissLength);
        var across = RandTool.RandRangeFloat(-_weapon.HitGroundMissWidth, _weapon.HitGroundMissWidth);
        return point + direction * along + Vector3.Cross(direction, Vector3.UnitY) * across;
    }

    protected void Place(Vector3 position)
    {
        if (_goBullet.IsAlive()) _goBullet.Transform.SetPlace(position, _rotation);
    }

    protected virtual void Explode()
    {
        var target = _target.Unit;
        if (target is { IsAlive: true } && _isHurtFx)
        {
            ResourcesUtil.SpawnFromResId(_resIdHurtFx, null, _endPos, HurtRotation, _targetFxScale);
        }
        else if (_resIdGroudFx.Length > 0)
        {
            if (target is InstancedInfantry soldier) soldier.m_shellPos = _endPos - soldier.m_position;
            ResourcesUtil.SpawnFromResId(_resIdGroudFx, null, _endPos, Quaternion.Identity, _attackerFxScale);
            ResourcesUtil.SpawnFromResId(_weapon.CraterFxResId, null, _endPos, Quaternion.Identity, _attackerFxScale);
        }
        _bulletTrail?.ShowBullet(false);
        Arrive();
    }

    string ChooseHurtEffect(InstancedCombatUnit target)
    {
        if (target.Troop is { isInfantryBunker: true }) return _weapon.BunkerHurtResId;
        if (target.uType == ECombatUnitType.Building) return _weapon.BuildingHurtResId;
        return VehicleHurtFx;
    }

    static Vector3 BunkerPoint(InstancedCombatUnit attacker, InstancedCombatUnit target)
    {
        var toAttacker = ((attacker.m_position - target.m_position) with { Y = 0f }).Normalised();
        var turn = Rotation.AngleAxis(RandTool.RandRangeFloat(-BunkerSide, BunkerSide), Vector3.UnitY);
        var offset = Vector3.Transform(toAttacker, turn) * BattleConst.fInfantryBunkerRadius;
        offset.Y = RandTool.RandRangeFloat(BattleConst.fInfantryBunkerHeightMin, BattleConst.fInfantryBunkerHeightMax);
        return target.positionXZPlane + offset;
    }

    /// <summary>
    /// Creates the visible projectile. If none is configured, the shot arrives at once. If the limit for effects prevents it, the
    /// projectile flies invisibly.
    /// </summary>
    void SpawnObject()
    {
        arrivesAtOnce = DataCacheUtil.GetResourceProxy(_weapon.BulletTrailResId) is not { resPath.Length: > 0 };
        if (arrivesAtOnce) return;
        _goBullet = ResourcesUtil.SpawnFromResId(_weapon.BulletTrailResId, null, _startPos, _rotation, _attackerFxScale);
        _bulletTrail = _goBullet?.Get<BulletTrail>();
        if (_bulletTrail is not null) _destoryTime = _bulletTrail.Begin(_durTime);
    }

    /// <summary>
    /// Applies the event. The objects of attacker and target may have been reused for other figures since the launch; their references then
    /// give null.
    /// </summary>
    void Arrive()
    {
        // Applying the damage can run scripts that end this bullet again, so clear the event first to return it to the pool only once.
        var data = _damageData;
        _damageData = null;
        if (data is null) return;
        var killType = InstancedCombatUnit.GetKillType(_weapon.IsFry, _isShock, _weapon.EDamageNumType);
        if (_target.Unit is { } target) DamageMgr.Damage(_attacker.Unit, target, data, killType);
        else DamageMgr.Settle(_attacker.Unit, data);
        EntityAdminUtil.Cache.Push(data);
    }
}
