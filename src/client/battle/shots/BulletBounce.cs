using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// The second part of a bullet's flight, after the hull of a vehicle has deflected it. It ends on the ground and does no damage. The
/// original <see cref="BulletStraight"/> owns and updates this object.
/// </summary>
public sealed class BulletBounce
{
    /// <summary>Speed for weapons that do not define one.</summary>
    const float DefaultSpeed = 15f;

    Vector3 _startPos, _dir, _fxScale;

    /// <summary>Seconds from the start until the bullet reaches the ground.</summary>
    float _durTime;
    float _speed, _beginTime;

    /// <summary>True when the bullet has reached the ground.</summary>
    bool isExplode;

    /// <summary>Resource id of the dirt that the bullet raises.</summary>
    string _resIdExplodeFx = "";
    GameObject? _goBullet;
    BulletTrail? _bulletTrail;

    /// <summary>Starts the flight. Returns the number of seconds until the trail of the bullet has faded.</summary>
    /// <param name="startPos">The point where the hull was hit.</param>
    /// <param name="scale">Scale of the bullet and its effects.</param>
    public float Init(Vector3 startPos, Vector3 scale, CombatBoxHit hit, WeaponData weapon)
    {
        _startPos = startPos;
        _fxScale = scale;
        _beginTime = Clock.RealTime;
        isExplode = false;
        // The first parameter of a weapon with straight bullets is their speed.
        _speed = weapon.BulletParams is [> 0f and var speed, ..] ? speed : DefaultSpeed;
        var direction = ChooseDirection(hit, weapon);
        var distance = RandTool.RandRangeFloat(weapon.BounceMinDistance, weapon.BounceMaxDistance);
        // The bullet ends on the ground, at height 0.
        var endPos = (startPos + direction * distance) with { Y = 0f };
        _dir = (endPos - startPos).Normalised();
        _durTime = Vector3.Distance(endPos, startPos) / _speed;
        _resIdExplodeFx = weapon.DicBounceGroundHitDirtFxResId.GetValueOrDefault(AreaUtil.Biome) ?? "";
        _goBullet = ResourcesUtil.SpawnFromResId(weapon.BounceBulletResId, null, startPos, Rotation.Look(_dir), scale);
        _bulletTrail = _goBullet?.Get<BulletTrail>();
        return _bulletTrail?.Begin(_durTime) ?? _durTime;
    }

    /// <summary>Moves the bullet, and shows its impact when it reaches the ground. Called once per frame.</summary>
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

    /// <summary>Returns this object to its pool. The owner must not use it any more.</summary>
    public void Destroy()
    {
        _bulletTrail?.SetActive(false);
        ResourcesUtil.DespawnGameObj(_goBullet, moveOutOfCamera: true, reparent: true);
        _bulletTrail = null;
        _goBullet = null;
        EntityAdminUtil.Cache.Push(this);
    }

    /// <summary>
    /// Chooses the direction of the deflected bullet: near the exact reflection or, with a configured probability, in any direction away
    /// from the hull. A random direction is never almost parallel to the hull.
    /// </summary>
    static Vector3 ChooseDirection(CombatBoxHit hit, WeaponData weapon)
    {
        // All angles are in degrees, measured from the side of the hull that was hit: 0 and 180 are parallel to it, 90 is its normal. The
        // direction with the angle a is thus the normal, turned by 90 - a.
        var smallestAngle = weapon.BouncedDisableAngle;
        var largestAngle = 180f - smallestAngle;
        if (RandTool.IsCatchProbability(weapon.RandomAngleProbability))
            return TurnAroundY(hit.Normal, 90f - RandTool.RandRangeFloat(smallestAngle, largestAngle));

        var maxDeviation = weapon.BounceOffsetAngle;
        var reflectionAngle = Maths.Angle(hit.Reflect, TurnAroundY(hit.Normal, 90f));
        var isTooFlat = smallestAngle > reflectionAngle - maxDeviation || largestAngle < reflectionAngle + maxDeviation;
        // Some deviations from the reflection would be almost parallel to the hull, so use the reflection itself.
        if (isTooFlat) return hit.Reflect;
        var deviation = RandTool.RandRangeFloat(-maxDeviation, maxDeviation);
        return TurnAroundY(hit.Normal, 90f - (reflectionAngle + deviation));
    }

    static Vector3 TurnAroundY(Vector3 direction, float degrees) =>
        Vector3.Transform(direction, Rotation.AngleAxis(degrees, Vector3.UnitY));
}
