using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// A projectile in flight. The end point is chosen at the launch: on the target for a hit, otherwise beside it. The hit is applied when the
/// projectile arrives there.
/// </summary>
/// <remarks>Projectiles are pooled. They move in real time, so they are not affected by the speed of the game time.</remarks>
public abstract class BaseBullet
{
    protected const int HurtPoint = (int)ECombatUnitDummyPointSlot.HurtPoint;

    /// <summary>A shot hits a bunker at most this many degrees to the left or right of the direction to the attacker.</summary>
    const float BunkerSide = 45f;

    /// <summary>Index of this projectile in <see cref="BulletSystem"/>, or -1 when it is not in flight.</summary>
    public int idxInList = -1;

    /// <summary>Seconds from the launch until the projectile arrives.</summary>
    protected float _durTime;

    /// <summary>Seconds from the launch until the trail has faded and the projectile is destroyed.</summary>
    protected float _destoryTime;
    protected Vector3 _startPos, _endPos;

    /// <summary>
    /// Configuration of the weapon that fired. The weapon itself is not kept, because another figure may use its object before the
    /// projectile arrives.
    /// </summary>
    protected WeaponData _weapon = WeaponData.DefaultVal;

    /// <summary>Scale of the projectile and of the effects on the ground.</summary>
    protected Vector3 _attackerFxScale;

    /// <summary>Scale of the effect on the target.</summary>
    protected Vector3 _targetFxScale;

    /// <summary>Rotation of the point that was hit. The effect on the target is rotated relative to it.</summary>
    protected Quaternion _rotHurt;

    /// <summary>Current rotation of the projectile.</summary>
    protected Quaternion _rotation;

    /// <summary>Resource id of the effect on the target.</summary>
    protected string _resIdHurtFx = "";

    /// <summary>The visible projectile.</summary>
    protected GameObject? _goBullet;

    /// <summary>True when the projectile has arrived. It then still exists until its trail has faded.</summary>
    protected bool isExplode;

    FigureRef _attacker, _target;

    /// <summary>A copy of the hit that the server has reported for this shot, or null when there is none.</summary>
    DamageMgr.DamageData? _damageData;
    BulletTrail? _bulletTrail;

    /// <summary>Resource id of the dirt that the projectile raises when it hits the ground.</summary>
    string _resIdGroudFx = "";

    /// <summary>The real time of the launch.</summary>
    float _beginTime;

    /// <summary>True when the impact is shown on the target, false when it is shown on the ground.</summary>
    bool _isHurtFx;

    /// <summary>
    /// True when the attacker or the target belongs to the player. The camera then shakes if the hit destroys a vehicle.
    /// </summary>
    bool _isShock;

    /// <summary>True from the launch until <see cref="Destroy"/>.</summary>
    bool isFlying;

    /// <summary>True for a shot without a visible projectile, which arrives in the next update.</summary>
    bool arrivesAtOnce;

    /// <summary>The types of projectiles. With <see cref="BulletType.eNone"/> or an unknown type, a shot hits at once.</summary>
    public enum BulletType { eNone, eStraight, eParabola }

    /// <summary>True when the server has reported a heavy hit for this shot. Such hits have their own effects.</summary>
    protected bool IsBreakDown => _damageData is { isBreakDown: true };

    /// <summary>Launches a projectile. Returns false for a type without projectiles, whose shots hit at once.</summary>
    /// <param name="bulletType">A <see cref="BulletType"/>.</param>
    /// <param name="data">The reported hit for this shot, or null. It is copied, so the caller can return it to the cache.</param>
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

    /// <summary>Starts the flight of a projectile from the pool.</summary>
    /// <param name="data">The reported hit for this shot, or null. It is copied, so the caller can return it to the cache.</param>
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
        // The camera shakes only for hits in which the player's own units are involved.
        _isShock = MapUnitUtil.IsSelfOwned(attacker.ownerId) || MapUnitUtil.IsSelfOwned(target.ownerId);
        _resIdGroudFx = _weapon.DicGroundHitDirtFxResId.GetValueOrDefault(AreaUtil.Biome) ?? "";
        _resIdHurtFx = ChooseHurtEffect(target);
        _startPos = weapon.GetCurFirePointPos();
        _rotHurt = target.GetDummyPointRot(HurtPoint);
        _beginTime = Clock.RealTime;
        _endPos = data is { IsHit: true } ? HitPoint(attacker, target) : MissPoint(attacker, target);
        // Start() prepares the flight and returns its duration. The projectile is destroyed when it arrives, but if it has a trail,
        // SpawnObject() sets a later time, at which the trail has faded.
        _durTime = Start();
        _destoryTime = _durTime;
        SpawnObject();
    }

    /// <summary>Moves the projectile. When the time is over, the projectile arrives, and later it is destroyed.</summary>
    /// <param name="dt">Not used, because the flight depends on the time since the launch.</param>
    public void Update(float dt)
    {
        // A shot without a visible projectile has no flight and hits in its first update.
        if (arrivesAtOnce)
        {
            ApplyHit();
            Destroy();
            return;
        }
        var time = Clock.RealTime - _beginTime;
        Fly(time);
        if (!isExplode && time > _durTime)
        {
            isExplode = true;
            Place(_endPos);
            // This shows the impact and applies the hit.
            Explode();
        }
        if (time > _destoryTime) Destroy();
    }

    /// <summary>Ends the flight and returns the projectile to its pool. If it has not arrived yet, its hit is never applied.</summary>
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
    /// Prepares the flight from <see cref="_startPos"/> to <see cref="_endPos"/> and sets the initial rotation. Returns the duration of the
    /// flight in seconds.
    /// </summary>
    protected abstract float Start();

    /// <summary>Moves the projectile. Called in every frame until the projectile is destroyed, even after its arrival.</summary>
    /// <param name="time">Seconds since the launch.</param>
    protected abstract void Fly(float time);

    /// <summary>Returns the projectile to the pool of its type.</summary>
    protected abstract void Recycle();

    /// <summary>
    /// Chooses the point where a shot hits a vehicle: a random point around the one that the mesh defines, but not on its far side as seen
    /// from the attacker.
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

    /// <summary>
    /// Chooses where a shot ends that hits the target. Tanks, bunkers and buildings are hit on their surface, all other targets on the
    /// ground where they stand.
    /// </summary>
    protected virtual Vector3 HitPoint(InstancedCombatUnit attacker, InstancedCombatUnit target)
    {
        _isHurtFx = true;
        if (target.uType is ECombatUnitType.Tank or ECombatUnitType.TankDestroyer) return VehiclePoint(attacker, target);
        if (target.Troop is { isInfantryBunker: true }) return BunkerPoint(attacker, target);
        if (target.uType == ECombatUnitType.Building)
        {
            // A building can have several points where shots hit it, and each of them has its own rotation.
            var hurtPoint = target.GetBuildingHurtTrans(attacker.areaId, HurtPoint);
            _rotHurt = hurtPoint.rotation;
            return hurtPoint.position;
        }
        // The shot hits the ground where the target stands, so it raises dirt there.
        _isHurtFx = false;
        return target.positionXZPlane;
    }

    /// <summary>Chooses where a shot ends that misses the target.</summary>
    protected virtual Vector3 MissPoint(InstancedCombatUnit attacker, InstancedCombatUnit target)
    {
        _isHurtFx = false;
        return target.uType == ECombatUnitType.Building
            ? target.GetBuildingHurtTrans(attacker.areaId, (int)ECombatUnitDummyPointSlot.BuildingHurtMiss).position
            : Scatter(target.m_position, attacker, target);
    }

    /// <summary>
    /// Returns a random point near the given one, where the shot hits the ground instead of the target. The weapon defines how far away it
    /// can be in the direction of the shot and across it.
    /// </summary>
    protected Vector3 Scatter(Vector3 point, InstancedCombatUnit attacker, InstancedCombatUnit target)
    {
        _isHurtFx = false;
        var toTarget = target.m_position - attacker.m_position;
        var direction = toTarget.Normalised();
        // A shot that falls short must not land behind the attacker.
        var maxShortfall = MathF.Min(toTarget.Length(), _weapon.HitGroundMissLength);
        var along = RandTool.RandRangeFloat(-maxShortfall, _weapon.HitGroundMissLength);
        var across = RandTool.RandRangeFloat(-_weapon.HitGroundMissWidth, _weapon.HitGroundMissWidth);
        return point + direction * along + Vector3.Cross(direction, Vector3.UnitY) * across;
    }

    /// <summary>Moves the visible projectile.</summary>
    protected void Place(Vector3 position)
    {
        if (_goBullet.IsAlive()) _goBullet.Transform.SetPlace(position, _rotation);
    }

    /// <summary>Shows the impact, on the target or on the ground, and applies the hit.</summary>
    protected virtual void Explode()
    {
        var target = _target.Unit;
        if (target is { IsAlive: true } && _isHurtFx)
        {
            ResourcesUtil.SpawnFromResId(_resIdHurtFx, null, _endPos, HurtRotation, _targetFxScale);
        }
        else if (_resIdGroudFx.Length > 0)
        {
            // If an explosion kills the soldier, the body flies in this direction: from the soldier towards the impact.
            if (target is InstancedInfantry soldier) soldier.m_shellPos = _endPos - soldier.m_position;
            ResourcesUtil.SpawnFromResId(_resIdGroudFx, null, _endPos, Quaternion.Identity, _attackerFxScale);
            ResourcesUtil.SpawnFromResId(_weapon.CraterFxResId, null, _endPos, Quaternion.Identity, _attackerFxScale);
        }
        _bulletTrail?.ShowBullet(false);
        ApplyHit();
    }

    /// <summary>Returns the resource id of the effect for a hit on the target.</summary>
    string ChooseHurtEffect(InstancedCombatUnit target)
    {
        if (target.Troop is { isInfantryBunker: true }) return _weapon.BunkerHurtResId;
        if (target.uType == ECombatUnitType.Building) return _weapon.BuildingHurtResId;
        return VehicleHurtFx;
    }

    /// <summary>Chooses a random point on the wall of the target's bunker, on the side of the attacker.</summary>
    static Vector3 BunkerPoint(InstancedCombatUnit attacker, InstancedCombatUnit target)
    {
        var toAttacker = ((attacker.m_position - target.m_position) with { Y = 0f }).Normalised();
        var turn = Rotation.AngleAxis(RandTool.RandRangeFloat(-BunkerSide, BunkerSide), Vector3.UnitY);
        var offset = Vector3.Transform(toAttacker, turn) * BattleConst.fInfantryBunkerRadius;
        offset.Y = RandTool.RandRangeFloat(BattleConst.fInfantryBunkerHeightMin, BattleConst.fInfantryBunkerHeightMax);
        return target.positionXZPlane + offset;
    }

    /// <summary>
    /// Creates the visible projectile. If none is configured, the shot arrives in the next update. If one is configured but cannot be
    /// created now, because too many effects exist, the projectile flies unseen.
    /// </summary>
    void SpawnObject()
    {
        arrivesAtOnce = DataCacheUtil.GetResourceProxy(_weapon.BulletTrailResId) is not { resPath.Length: > 0 };
        if (arrivesAtOnce) return;
        _goBullet = ResourcesUtil.SpawnFromResId(_weapon.BulletTrailResId, null, _startPos, _rotation, _attackerFxScale);
        _bulletTrail = _goBullet?.Get<BulletTrail>();
        if (_bulletTrail is not null) _destoryTime = _bulletTrail.Begin(_durTime);
    }

    /// <summary>Applies the hit that the server has reported for this shot, if there is one.</summary>
    void ApplyHit()
    {
        // Applying the hit can run scripts that destroy this bullet. Destroy returns the object in _damageData to the pool, so clear the
        // field first. Otherwise the object would be returned twice.
        var data = _damageData;
        _damageData = null;
        if (data is null) return;
        var isExplosive = _weapon.IsFry;
        var killType = InstancedCombatUnit.GetKillType(isExplosive, _isShock, _weapon.EDamageNumType);
        // The object of the target may have been reused for another figure since the launch. Then apply the hit by the target's ids.
        if (_target.Unit is { } target) DamageMgr.Damage(_attacker.Unit, target, data, killType);
        else DamageMgr.Settle(_attacker.Unit, data);
        EntityAdminUtil.Cache.Push(data);
    }
}
