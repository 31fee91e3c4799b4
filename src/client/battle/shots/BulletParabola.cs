using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>A shell that falls on its target.</summary>
public sealed class BulletParabola : BaseBullet
{
    /// <summary>For weapons that don't say how they aim: degrees above the horizon, and the fall.</summary>
    const float UsualAngle = 60f, UsualGravity = -10f;

    float Angle, Gravity;
    Vector3 vec3Velocity, _lastPos;

    protected override Quaternion HurtRotation => _rotation * _rotHurt;

    /// <summary>The speed at which a shell comes down at a distance and a height from its start; 0 where none does.</summary>
    public static float CalculateV(float gravity, float distance, float height, float angle)
    {
        var (sin, cos) = MathF.SinCos(angle * Maths.DegToRad);
        var squared = gravity * distance * distance / (cos * cos * 2f * (height - distance * sin / cos));
        return squared > 0f ? MathF.Sqrt(squared) : 0f;
    }

    protected override float Start()
    {
        (Angle, Gravity) = _weapon.BulletParams is [var least, var greatest, var fall, ..] ? (RandTool.RandRangeFloat(least, greatest), fall) : (UsualAngle, UsualGravity);
        var way = (_endPos - _startPos) with { Y = 0f };
        var direction = way.Normalised();
        var distance = way.Length();
        var speed = CalculateV(Gravity, distance, _endPos.Y - _startPos.Y, Angle);
        var (sin, cos) = MathF.SinCos(Angle * Maths.DegToRad);
        vec3Velocity = direction * (speed * cos) + new Vector3(0f, speed * sin, 0f);
        _lastPos = _startPos;
        _rotation = Rotation.Look(direction) * Rotation.AngleAxis(-Angle, Vector3.UnitX);
        // what can't fly there is there at once
        return speed > 0f && float.IsFinite(speed) ? distance / (speed * cos) : 0f;
    }

    protected override void Fly(float time)
    {
        var position = _startPos + vec3Velocity * time + new Vector3(0f, Gravity * time * time / 2f, 0f);
        if (position != _lastPos) _rotation = Rotation.Look(position - _lastPos);
        _lastPos = position;
        Place(isExplode ? _endPos : position);
    }

    protected override Vector3 HitPoint(InstancedCombatUnit attacker, InstancedCombatUnit target) =>
        attacker.uType == ECombatUnitType.Officer ? OfficerPoint(attacker, target) : base.HitPoint(attacker, target);

    protected override Vector3 MissPoint(InstancedCombatUnit attacker, InstancedCombatUnit target) =>
        attacker.uType == ECombatUnitType.Officer ? OfficerPoint(attacker, target)
        : target.uType == ECombatUnitType.Building ? base.MissPoint(attacker, target) : Scatter(target.positionXZPlane, attacker, target);

    protected override void Recycle() => EntityAdminUtil.Cache.Push(this);

    /// <summary>An officer's skill falls on the whole troop.</summary>
    Vector3 OfficerPoint(InstancedCombatUnit attacker, InstancedCombatUnit target) => Scatter(target.Troop?.GetPosition() ?? target.positionXZPlane, attacker, target);
}
