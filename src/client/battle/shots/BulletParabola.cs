using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>A shell that flies in an arc and comes down on its target.</summary>
public sealed class BulletParabola : BaseBullet
{
    /// <summary>Angle of the start above the horizon in degrees, for weapons without parameters.</summary>
    const float DefaultAngle = 60f;

    /// <summary>Vertical acceleration, for weapons without parameters.</summary>
    const float DefaultGravity = -10f;

    ShellPath path;
    Vector3 _lastPos;

    protected override Quaternion HurtRotation => _rotation * _rotHurt;

    /// <summary>The speed with which a shell must start to land at the given distance and height, or 0 when it cannot land there.</summary>
    public static float CalculateV(float gravity, float distance, float height, float angle)
    {
        var (sin, cos) = MathF.SinCos(angle * Maths.DegToRad);
        var squaredSpeed = gravity * distance * distance / (cos * cos * 2f * (height - distance * sin / cos));
        return squaredSpeed > 0f ? MathF.Sqrt(squaredSpeed) : 0f;
    }

    protected override float Start()
    {
        var angle = DefaultAngle;
        var gravity = DefaultGravity;
        if (_weapon.BulletParams is [var smallestAngle, var largestAngle, var weaponGravity, ..])
        {
            angle = RandTool.RandRangeFloat(smallestAngle, largestAngle);
            gravity = weaponGravity;
        }
        path = new(_startPos, _endPos, angle, gravity);
        _lastPos = _startPos;
        _rotation = path.Rotation;
        return path.Duration;
    }

    protected override void Fly(float time)
    {
        var position = path.At(time);
        if (position != _lastPos) _rotation = Rotation.Look(position - _lastPos);
        _lastPos = position;
        Place(isExplode ? _endPos : position);
    }

    protected override Vector3 HitPoint(InstancedCombatUnit attacker, InstancedCombatUnit target) =>
        attacker.uType == ECombatUnitType.Officer ? OfficerPoint(attacker, target) : base.HitPoint(attacker, target);

    protected override Vector3 MissPoint(InstancedCombatUnit attacker, InstancedCombatUnit target)
    {
        if (attacker.uType == ECombatUnitType.Officer) return OfficerPoint(attacker, target);
        if (target.uType == ECombatUnitType.Building) return base.MissPoint(attacker, target);
        return Scatter(target.positionXZPlane, attacker, target);
    }

    protected override void Recycle() => EntityAdminUtil.Cache.Push(this);

    /// <summary>
    /// Finds a random point around the middle of the target's troop, because the skill of an officer hits the whole troop.
    /// </summary>
    Vector3 OfficerPoint(InstancedCombatUnit attacker, InstancedCombatUnit target) =>
        Scatter(target.Troop?.GetPosition() ?? target.positionXZPlane, attacker, target);
}
