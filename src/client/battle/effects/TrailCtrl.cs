using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Moves its object from one position to another in a given time. The height on the way follows a curve.</summary>
public sealed class TrailCtrl : Component
{
    /// <summary>
    /// Value of the curve that stands for the height of the first position. With a curve that begins at 0, the movement begins below this
    /// height.
    /// </summary>
    const float Middle = 0.5f;

    public Curve _trailCurve = Curve.Straight((0f, 0f), (1f, 1f));

    bool _isUpdateTrail;
    Vector3 _beginPos, _endPos;
    float _updateTime, _updateDuration = 1f, _heightPerUnit = 1f;

    public void Init()
    {
        _isUpdateTrail = false;
        _beginPos = _endPos = Vector3.Zero;
        _updateTime = 0f;
        _updateDuration = 1f;
        _heightPerUnit = 1f;
    }

    /// <summary>Starts the movement.</summary>
    /// <param name="duration">Duration in seconds.</param>
    public void BeginCtrlTrail(Vector3 begin, Vector3 end, float duration)
    {
        _beginPos = begin;
        _endPos = end;
        _updateTime = 0f;
        _updateDuration = duration;
        _isUpdateTrail = true;
        // Scale the curve so that it ends at the height of the last position. This is impossible if it ends at its middle.
        var curveEnd = _trailCurve.Evaluate(1f) - Middle;
        _heightPerUnit = MathF.Abs(curveEnd) < ConstantDefine.kFloatEpsilon ? 1f : (end.Y - begin.Y) / curveEnd;
        Transform.Position = begin;
    }

    /// <summary>Returns the rotation that belongs to a movement by r to the right and by v forwards.</summary>
    public static Quaternion CalcRot(float r, float v)
    {
        var movement = new Vector3(r, 0f, v);
        if (movement.LengthSquared() < ConstantDefine.kSqrDistEpsilon) return Quaternion.Identity;
        return Rotation.Euler(0f, 0f, TransformUtil.CalcAngleDegreeByDir(movement));
    }

    protected override void OnFrame()
    {
        if (!_isUpdateTrail) return;
        _updateTime += Clock.Delta;
        if (_updateTime >= _updateDuration)
        {
            Transform.Position = PositionAt(1f);
            return;
        }
        var position = PositionAt(_updateTime / _updateDuration);
        var movement = position - Transform.Position;
        Transform.Position = position;
        if (movement != Vector3.Zero) Transform.Rotation = Rotation.Look(movement, Vector3.UnitY);
    }

    Vector3 PositionAt(float ratio)
    {
        var height = _beginPos.Y + _heightPerUnit * (_trailCurve.Evaluate(ratio) - Middle);
        return Vector3.Lerp(_beginPos, _endPos, ratio) with { Y = height };
    }
}
