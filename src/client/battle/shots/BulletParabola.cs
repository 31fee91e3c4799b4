using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>A shell that flies in an arc and comes down on its target.</summary>
public sealed class BulletParabola : BaseBullet
{
    /// <summary>Angle above the horizon, in degrees, at which a shell starts if its weapon does not define one.</summary>
    const float DefaultAngle = 60f;

    /// <summary>Vertical acceleration of a shell if its weapon does not define one.</summary>
    const float DefaultGravity = -10f;

    ShellPath path;
    Vector3 _lastPos;

    protected override Quaternion HurtRotation => _rotation * _rotHurt;

    /// <summary>Returns the speed with which a shell has to start to land at a given point, or 0 when it cannot land there.</summary>
    /// <param name="gravity">Vertical acceleration, as a negative number.</param>
    /// <param name="distance">Horizontal distance of the point from the start.</param>
    /// <param name="height">Height of the point above the start.</param>
    /// <param name="angle">Angle of the start above the horizon, in degrees.</param>
    public static float CalculateV(float gravity, float distance, float height, float angle)
    {
        // The shell arrives after the time t = distance / (v * cos). Its height is then v * sin * t + gravity * t² / 2. This is solved for
        // the speed v.
        var (sin, cos) = MathF.SinCos(angle * Maths.DegToRad);
        var squaredSpeed = gravity * distance * distance / (cos * cos * 2f * (height - distance * sin / cos));
        return squaredSpeed > 0f ? MathF.Sqrt(squaredSpeed) : 0f;
    }

    /// <summary>Computes the path of the shell, with the angle and gravity of its weapon. Returns the duration in seconds.</summary>
    protected override float Start()
    {
        var angle = DefaultAngle;
        var gravity = DefaultGravity;
        // The parameters of such a weapon are the range of its angles and the vertical acceleration of its shells.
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

    /// <summary>Chooses a random point around the middle of the target's troop, because an officer's skill hits the whole troop.</summary>
    Vector3 OfficerPoint(InstancedCombatUnit attacker, InstancedCombatUnit target) =>
        Scatter(target.Troop?.GetPosition() ?? target.positionXZPlane, attacker, target);
}
