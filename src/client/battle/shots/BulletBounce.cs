using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// A bullet that was deflected by a vehicle and ends on the ground. It does no damage. The bullet that hit the vehicle owns and updates it.
/// </summary>
public sealed class BulletBounce
{
    const float UsualSpeed = 15f;

    Vector3 _startPos, _dir, _fxScale;
    float _speed, _beginTime, _durTime;
    bool isExplode;
    string _resIdExplodeFx = "";
    GameObject? _goBullet;
    BulletTrail? _bulletTrail;

    /// <summary>Starts the flight. Returns the seconds until the trail has faded.</summary>
    public float Init(Vector3 startPos, Vector3 scale, CombatBoxHit hit, WeaponData weapon)
    {
        (_startPos, _fxScale, _beginTime, isExplode) = (startPos, scale, Clock.RealTime, false);
        _speed = weapon.BulletParams is [> 0f and var speed, ..] ? speed : UsualSpeed;
        var end = (startPos + Direction(hit, weapon) * RandTool.RandRangeFloat(weapon.BounceMinDistance, weapon.BounceMaxDistance)) with { Y = 0f };
        _dir = (end - startPos).Normalised();
        _durTime = Vector3.Distance(end, startPos) / _speed;
        _resIdExplodeFx = weapon.DicBounceGroundHitDirtFxResId.GetValueOrDefault(AreaUtil.Biome) ?? "";
        _goBullet = ResourcesUtil.SpawnFromResId(weapon.BounceBulletResId, null, startPos, Rotation.Look(_dir), scale);
        _bulletTrail = _goBullet?.Get<BulletTrail>();
        return _bulletTrail?.Begin(_durTime) ?? _durTime;
    }

    public void Update()
    {
        var time = Clock.RealTime - _beginTime;
        if (time <= _durTime)
        {
            if (_goBullet.IsAlive()) _goBullet.Transform.Position = _startPos + _dir * (time * _speed);
        }
        else if (!isExplode)
        {
            isExplode = true;
            ResourcesUtil.SpawnFromResId(_resIdExplodeFx, null, _startPos + _dir * (_durTime * _speed), Quaternion.Identity, _fxScale);
            _bulletTrail?.ShowBullet(false);
        }
    }

    /// <summary>Returns this object to its pool. The owner must drop its reference afterwards.</summary>
    public void Destroy()
    {
        _bulletTrail?.SetActive(false);
        ResourcesUtil.DespawnGameObj(_goBullet, moveOutOfCamera: true, reparent: true);
        (_bulletTrail, _goBullet) = (null, null);
        EntityAdminUtil.Cache.Push(this);
    }

    /// <summary>
    /// Chooses the direction of the deflected bullet. It is near the reflection or, with some probability, at any angle to the side that
    /// was hit. Angles that are almost parallel to this side are left out.
    /// </summary>
    static Vector3 Direction(CombatBoxHit hit, WeaponData weapon)
    {
        var (flat, offset) = (weapon.BouncedDisableAngle, weapon.BounceOffsetAngle);
        if (RandTool.IsCatchProbability(weapon.RandomAngleProbability)) return Turned(hit.Normal, 90f - RandTool.RandRangeFloat(flat, 180f - flat));
        var angle = Maths.Angle(hit.Reflect, Turned(hit.Normal, 90f));
        return flat > angle - offset || 180f - flat < angle + offset ? hit.Reflect : Turned(hit.Normal, 90f - (angle + RandTool.RandRangeFloat(-offset, offset)));
    }

    static Vector3 Turned(Vector3 direction, float degrees) => Vector3.Transform(direction, Rotation.AngleAxis(degrees, Vector3.UnitY));
}
