using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>A bullet that flies straight. The hull of a vehicle may deflect it.</summary>
public sealed class BulletStraight : BaseBullet
{
    Vector3 _dir;
    float _speed;

    /// <summary>True when the hull will deflect the bullet.</summary>
    bool _bounceWhenHit;

    /// <summary>The point where the bullet hits the hull of a vehicle.</summary>
    CombatBoxHit hitInfo;

    /// <summary>The deflected bullet, if there is one. This object then exists until the deflected bullet has ended, too.</summary>
    BulletBounce? bounceFx;

    /// <summary>Position of the attacker at the launch.</summary>
    Vector3 attackerPosition;

    protected override string VehicleHurtFx => IsBreakDown ? _weapon.VehicleBreakFxResId : _weapon.VehicleHurtResId;

    /// <summary>Rotation of the effect on the target. On the hull of a vehicle, the effect points to the attacker.</summary>
    protected override Quaternion HurtRotation =>
        hitInfo.IsHit ? Rotation.Look((attackerPosition - hitInfo.Point) with { Y = 0f }) : _rotation * _rotHurt;

    /// <summary>Ends the flight, and that of the deflected bullet.</summary>
    public override void Destroy()
    {
        bounceFx?.Destroy();
        bounceFx = null;
        base.Destroy();
    }

    /// <summary>
    /// Computes the direction of the flight. Returns its duration in seconds, or 0 for a weapon without a speed, whose bullet arrives at
    /// once.
    /// </summary>
    protected override float Start()
    {
        _speed = _weapon.BulletParams is [var speed, ..] ? speed : 0f;
        var path = _endPos - _startPos;
        _dir = path.Normalised();
        _rotation = Rotation.Look(_dir);
        return _speed > 0f ? path.Length() / _speed : 0f;
    }

    protected override void Fly(float time)
    {
        if (!isExplode) Place(_startPos + _dir * (time * _speed));
        else bounceFx?.Update();
    }

    protected override Vector3 HitPoint(InstancedCombatUnit attacker, InstancedCombatUnit target)
    {
        _bounceWhenHit = false;
        attackerPosition = attacker.m_position;
        hitInfo.Clear();
        return base.HitPoint(attacker, target);
    }

    protected override Vector3 MissPoint(InstancedCombatUnit attacker, InstancedCombatUnit target)
    {
        _bounceWhenHit = false;
        hitInfo.Clear();
        return base.MissPoint(attacker, target);
    }

    /// <summary>
    /// Chooses the point where the bullet hits a vehicle, and whether the hull deflects it. Heavy hits are never deflected.
    /// </summary>
    protected override Vector3 VehiclePoint(InstancedCombatUnit attacker, InstancedCombatUnit target)
    {
        if (target.unitBoundBox is not { } hull) return base.VehiclePoint(attacker, target);
        var isDeflected = !IsBreakDown && RandTool.IsCatchProbability(_weapon.BounceProbability);
        // Both methods find the point of the hit. For a deflected bullet, the first one also computes the new direction of flight.
        var isHullHit = isDeflected
            ? hull.GetHitDetailOnSurface(attacker.m_position, out hitInfo)
            : hull.GetHitOnSurface(attacker.m_position, out hitInfo);
        if (!isHullHit) return base.VehiclePoint(attacker, target);

        _bounceWhenHit = isDeflected;
        if (isDeflected) _resIdHurtFx = _weapon.BounceFxResId;
        return hitInfo.Point;
    }

    /// <summary>
    /// Shows the impact and applies the hit. If the hull deflects the bullet, this starts the flight of the deflected one.
    /// </summary>
    protected override void Explode()
    {
        if (_bounceWhenHit)
        {
            bounceFx = EntityAdminUtil.Cache.Get<BulletBounce>();
            // This object updates the deflected bullet, so it has to exist until the trail of that bullet has faded.
            _destoryTime += bounceFx.Init(_endPos, _targetFxScale, hitInfo, _weapon);
        }
        // Call this last, because the hit may end the whole battle and release this bullet.
        base.Explode();
    }

    protected override void Recycle() => EntityAdminUtil.Cache.Push(this);
}
