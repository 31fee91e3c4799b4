using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Moves its object from one position to another in a given time. A curve defines the height on the way.</summary>
public sealed class TrailCtrl : Component
{
    /// <summary>The value of the curve that stands for the height of the first position. Lower values lie below that height.</summary>
    const float BeginHeightValue = 0.5f;

    /// <summary>The height over the time of the movement, which runs from 0 to 1.</summary>
    public Curve _trailCurve = Curve.Straight((0f, 0f), (1f, 1f));

    /// <summary>True from the start of a movement until <see cref="Init"/> is called.</summary>
    bool _isUpdateTrail;
    Vector3 _beginPos, _endPos;

    /// <summary>Seconds since the start of the movement.</summary>
    float _updateTime;

    /// <summary>Duration of the movement in seconds.</summary>
    float _updateDuration = 1f;

    /// <summary>How much the object rises when <see cref="_trailCurve"/> rises by 1.</summary>
    float _heightPerUnit = 1f;

    /// <summary>Stops a running movement and resets all values for the next one.</summary>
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
        // BeginHeightValue stands for the height of the first position. Scale the curve so that its end stands for the height of the last
        // one. If the curve ends with BeginHeightValue, no scale can do this, so use 1.
        var curveEnd = _trailCurve.Evaluate(1f) - BeginHeightValue;
        _heightPerUnit = MathF.Abs(curveEnd) < ConstantDefine.kFloatEpsilon ? 1f : (end.Y - begin.Y) / curveEnd;
        Transform.Position = begin;
    }

    /// <summary>
    /// Returns the rotation of an object that moves by <paramref name="r"/> to the right and by <paramref name="v"/> forwards.
    /// </summary>
    public static Quaternion CalcRot(float r, float v)
    {
        var movement = new Vector3(r, 0f, v);
        if (movement.LengthSquared() < ConstantDefine.kSqrDistEpsilon) return Quaternion.Identity;
        return Rotation.Euler(0f, 0f, TransformUtil.CalcAngleDegreeByDir(movement));
    }

    /// <summary>Moves the object along its way, and turns it in the direction of the movement.</summary>
    protected override void OnFrame()
    {
        if (!_isUpdateTrail) return;
        _updateTime += Clock.Delta;
        if (_updateTime >= _updateDuration)
        {
            // The movement is over. Keep the object at the last position until Init is called.
            Transform.Position = PositionAt(1f);
            return;
        }
        var position = PositionAt(_updateTime / _updateDuration);
        var movement = position - Transform.Position;
        Transform.Position = position;
        if (movement != Vector3.Zero) Transform.Rotation = Rotation.Look(movement, Vector3.UnitY);
    }

    /// <summary>Returns the position on the way.</summary>
    /// <param name="ratio">The part of the time that is over, from 0 to 1.</param>
    Vector3 PositionAt(float ratio)
    {
        var height = _beginPos.Y + _heightPerUnit * (_trailCurve.Evaluate(ratio) - BeginHeightValue);
        return Vector3.Lerp(_beginPos, _endPos, ratio) with { Y = height };
    }
}
