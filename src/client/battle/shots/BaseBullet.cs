using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>A projectile in flight. It alone brings its shot's damage to the target.</summary>
/// <remarks>It flies in real time. Where it lands is decided at its start: on the target for a hit, else beside it.</remarks>
public abstract class BaseBullet
{
    protected const int HurtPoint = (int)ECombatUnitDummyPointSlot.HurtPoint;

    /// <summary>Shots at a bunker land on the side that faces the shooter, within so many degrees.</summary>
    const float BunkerSide = 45f;

    /// <summary>Its place in the registry; -1 outside.</summary>
    public int idxInList = -1;

    /// <summary>From launch to arrival, and until nothing of it is left to see; in seconds.</summary>
    protected float _durTime, _destoryTime;
    protected Vector3 _startPos, _endPos;

    /// <summary>The weapon may fire for somebody else before the projectile lands.</summary>
    protected WeaponData _weapon = WeaponData.DefaultVal;

    /// <summary>Sizes of the effects on the ground and on the target.</summary>
    protected Vector3 _attackerFxScale, _targetFxScale;
    protected Quaternion _rotHurt, _rotation;
    protected string _resIdHurtFx = "";
    protected GameObject? _goBullet;
    protected bool isExplode;

    FigureRef _attacker, _target;

    /// <summary>Its own copy of the event; null where the shot had none.</summary>
    DamageMgr.DamageData? _damageData;
    BulletTrail? _bulletTrail;
    string _resIdGroudFx = "";
    float _beginTime;
    bool _isHurtFx, _isShock, isFlying, isNothing;

    /// <summary>Which projectile a weapon fires.</summary>
    public enum BulletType { eNone, eStraight, eParabola }

    /// <summary>The event is a hit, and a heavy one.</summary>
    protected bool IsBreakDown => _damageData is { isBreakDown: true };

    /// <summary>Sends a projectile off; false where the kind of weapon has none.</summary>
    /// <param name="data">The caller's, who gives it back.</param>
    public static bool Launch(int bulletType, IWeapon weapon, InstancedCombatUnit attacker, InstancedCombatUnit target, DamageMgr.DamageData? data)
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

    /// <summary>Launches it.</summary>
    /// <param name="data">The caller's, who gives it back.</param>
    public void OnInit(IWeapon weapon, InstancedCombatUnit attacker, InstancedCombatUnit target, DamageMgr.DamageData? data)
    {
        (_attacker, _target, _weapon) = (new(attacker), new(target), weapon.GetWeaponData());
        _damageData = null;
        if (data is not null) (_damageData = EntityAdminUtil.Cache.Get<DamageMgr.DamageData>()).Copy(data);
        (isFlying, isExplode) = (true, false);
        EntityAdminUtil.MyEntityAdmin.bulletSystem.Add(this);

        (_attackerFxScale, _targetFxScale) = (attacker.GetFxScale(), target.scale);
        _isShock = MapUnitUtil.IsSelfOwned(attacker.ownerId) || MapUnitUtil.IsSelfOwned(target.ownerId);
        _resIdGroudFx = _weapon.DicGroundHitDirtFxResId.GetValueOrDefault(AreaUtil.Biome) ?? "";
        _resIdHurtFx = target.Troop is { isInfantryBunker: true } ? _weapon.BunkerHurtResId
            : target.uType == ECombatUnitType.Building ? _weapon.BuildingHurtResId : VehicleHurtFx;
        (_startPos, _rotHurt, _beginTime) = (weapon.GetCurFirePointPos(), target.GetDummyPointRot(HurtPoint), Clock.RealTime);
        _endPos = data is { IsHit: true } ? HitPoint(attacker, target) : MissPoint(attacker, target);
        _destoryTime = _durTime = Start();
        Spawn();
    }

    public void Update(float dt)
    {
        if (isNothing)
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

    /// <summary>Ends the flight at once; what hasn't arrived is lost.</summary>
    public virtual void Destroy()
    {
        if (!isFlying) return;
        isFlying = false;
        EntityAdminUtil.MyEntityAdmin.bulletSystem.Remove(this);
        EntityAdminUtil.Cache.Push(_damageData);
        _bulletTrail?.SetActive(false);
        ResourcesUtil.DespawnGameObj(_goBullet, moveOutOfCamera: true, reparent: true);
        (_damageData, _bulletTrail, _goBullet) = (null, null, null);
        Recycle();
    }

    /// <summary>What a hit on a vehicle looks like.</summary>
    protected virtual string VehicleHurtFx => _weapon.VehicleHurtResId;

    /// <summary>How the effect on the target is turned.</summary>
    protected abstract Quaternion HurtRotation { get; }

    /// <summary>Works out the flight from start to end; gives its time, and sets how the projectile is turned.</summary>
    protected abstract float Start();

    /// <summary>Moves the projectile, as long as it flies.</summary>
    protected abstract void Fly(float time);

    /// <summary>Gives the projectile back to the pool of its kind.</summary>
    protected abstract void Recycle();

    /// <summary>Where a hit on a vehicle lands: near its point for hits, towards the shooter.</summary>
    protected virtual Vector3 VehiclePoint(InstancedCombatUnit attacker, InstancedCombatUnit target)
    {
        var stray = (target.MeshDataProxy.DummyPointDatas?.GetValueOrDefault(HurtPoint) ?? CombatUnitDummyPoint.DefaultVal).randomOffset;
        Vector3 offset = new(stray.X * RandTool.RandRangeFloat(-1f, 1f), stray.Y * RandTool.RandRangeFloat(-1f, 1f), stray.Z * RandTool.RandRangeFloat(-1f, 1f));
        var point = target.GetDummyPointPos(HurtPoint);
        return Vector3.Dot(point - _startPos, offset) > 0f ? point - offset : point + offset;
    }

    protected virtual Vector3 HitPoint(InstancedCombatUnit attacker, InstancedCombatUnit target)
    {
        _isHurtFx = true;
        if (target.uType is ECombatUnitType.Tank or ECombatUnitType.TankDestroyer) return VehiclePoint(attacker, target);
        if (target.Troop is { isInfantryBunker: true }) return BunkerPoint(attacker, target);
        if (target.uType == ECombatUnitType.Building)
        {
            var place = target.GetBuildingHurtTrans(attacker.areaId, HurtPoint);
            _rotHurt = place.rotation;
            return place.position;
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

    /// <summary>A point near another one, rather along the line of fire, and never behind the shooter.</summary>
    protected Vector3 Scatter(Vector3 point, InstancedCombatUnit attacker, InstancedCombatUnit target)
    {
        _isHurtFx = false;
        var way = target.m_position - attacker.m_position;
        var direction = way.Normalised();
        var along = RandTool.RandRangeFloat(-MathF.Min(way.Length(), _weapon.HitGroundMissLength), _weapon.HitGroundMissLength);
        var across = RandTool.RandRangeFloat(-_weapon.HitGroundMissWidth, _weapon.HitGroundMissWidth);
        return point + direction * along + Vector3.Cross(direction, Vector3.UnitY) * across;
    }

    protected void Place(Vector3 position)
    {
        if (_goBullet.IsAlive()) _goBullet.Transform.SetPlace(position, _rotation);
    }

    protected virtual void Explode()
    {
        if (_target.Unit is { IsAlive: true } hurt && _isHurtFx) ResourcesUtil.SpawnFromResId(_resIdHurtFx, null, _endPos, HurtRotation, _targetFxScale);
        else if (_resIdGroudFx.Length > 0)
        {
            if (_target.Unit is InstancedInfantry soldier) soldier.m_shellPos = _endPos - soldier.m_position;
            ResourcesUtil.SpawnFromResId(_resIdGroudFx, null, _endPos, Quaternion.Identity, _attackerFxScale);
            ResourcesUtil.SpawnFromResId(_weapon.CraterFxResId, null, _endPos, Quaternion.Identity, _attackerFxScale);
        }
        _bulletTrail?.ShowBullet(false);
        Arrive();
    }

    static Vector3 BunkerPoint(InstancedCombatUnit attacker, InstancedCombatUnit target)
    {
        var side = ((attacker.m_position - target.m_position) with { Y = 0f }).Normalised();
        var point = Vector3.Transform(side, Rotation.AngleAxis(RandTool.RandRangeFloat(-BunkerSide, BunkerSide), Vector3.UnitY)) * BattleConst.fInfantryBunkerRadius;
        return target.positionXZPlane + point with { Y = RandTool.RandRangeFloat(BattleConst.fInfantryBunkerHeightMin, BattleConst.fInfantryBunkerHeightMax) };
    }

    /// <summary>Without an object of its own a projectile is none, and its shot arrives at once. One whose object the effects' budget refuses flies unseen.</summary>
    void Spawn()
    {
        isNothing = DataCacheUtil.GetResourceProxy(_weapon.BulletTrailResId) is not { resPath.Length: > 0 };
        if (isNothing) return;
        _goBullet = ResourcesUtil.SpawnFromResId(_weapon.BulletTrailResId, null, _startPos, _rotation, _attackerFxScale);
        _bulletTrail = _goBullet?.Get<BulletTrail>();
        if (_bulletTrail is not null) _destoryTime = _bulletTrail.Begin(_durTime);
    }

    /// <summary>Applies the event. Whoever fired or was aimed at may be somebody else by now.</summary>
    void Arrive()
    {
        // whatever follows from the hit, the event is not returned twice
        var data = _damageData;
        _damageData = null;
        if (data is null) return;
        var killType = InstancedCombatUnit.GetKillType(_weapon.IsFry, _isShock, _weapon.EDamageNumType);
        if (_target.Unit is { } target) DamageMgr.Damage(_attacker.Unit, target, data, killType);
        else DamageMgr.Settle(_attacker.Unit, data);
        EntityAdminUtil.Cache.Push(data);
    }
}
