using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// A bullet that was deflected by a vehicle and ends on the ground. It does no damage. The bullet that hit the vehicle owns and updates it.
/// </summary>
public sealed class BulletBounce
{
    const float DefaultSpeed = 15f;

    Vector3 _startPos, _dir, _fxScale;
    float _speed, _beginTime, _durTime;
    bool isExplode;
    string _resIdExplodeFx = "";
    GameObject? _goBullet;
    BulletTrail? _bulletTrail;

    /// <summary>Starts the flight. Returns the seconds until the trail has faded.</summary>
    public float Init(Vector3 startPos, Vector3 scale, CombatBoxHit hit, WeaponData weapon)
    {
        _startPos = startPos;
        _fxScale = scale;
        _beginTime = Clock.RealTime;
        isExplode = false;
        _speed = weapon.BulletParams is [> 0f and var speed, ..] ? speed : DefaultSpeed;
        var direction = ChooseDirection(hit, weapon);
        var distance = RandTool.RandRangeFloat(weapon.BounceMinDistance, weapon.BounceMaxDistance);
        var endPos = (startPos + direction * distance) with { Y = 0f };
        _dir = (endPos - startPos).Normalised();
        _durTime = Vector3.Distance(endPos, startPos) / _speed;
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
            var endPos = _startPos + _dir * (_durTime * _speed);
            ResourcesUtil.SpawnFromResId(_resIdExplodeFx, null, endPos, Quaternion.Identity, _fxScale);
            _bulletTrail?.ShowBullet(false);
        }
    }

    /// <summary>Returns this object to its pool. The owner must drop its reference afterwards.</summary>
    public void Destroy()
    {
        _bulletTrail?.SetActive(false);
        ResourcesUtil.DespawnGameObj(_goBullet, moveOutOfCamera: true, reparent: true);
        _bulletTrail = null;
        _goBullet = null;
        EntityAdminUtil.Cache.Push(this);
    }

    /// <summary>
    /// Chooses the direction of the deflected bullet. It is near the reflection or, with some probability, at any angle to the side that
    /// was hit. Angles that are almost parallel to this side are left out.
    /// </summary>
    static Vector3 ChooseDirection(CombatBoxHit hit, WeaponData weapon)
    {
        // All angles are in degrees, measured from the side that was hit: 0 and 180 lie along the side, 90 is its normal.
        var smallestAngle = weapon.BouncedDisableAngle;
        var largestAngle = 180f - smallestAngle;
        if (RandTool.IsCatchProbability(weapon.RandomAngleProbability))
            return TurnAroundY(hit.Normal, 90f - RandTool.RandRangeFloat(smallestAngle, largestAngle));

        var maxDeviation = weapon.BounceOffsetAngle;
        var reflectionAngle = Maths.Angle(hit.Reflect, TurnAroundY(hit.Normal, 90f));
        var isTooFlat = smallestAngle > reflectionAngle - maxDeviation || largestAngle < reflectionAngle + maxDeviation;
        if (isTooFlat) return hit.Reflect;
        var deviation = RandTool.RandRangeFloat(-maxDeviation, maxDeviation);
        return TurnAroundY(hit.Normal, 90f - (reflectionAngle + deviation));
    }

    static Vector3 TurnAroundY(Vector3 direction, float degrees) =>
        Vector3.Transform(direction, Rotation.AngleAxis(degrees, Vector3.UnitY));
}
