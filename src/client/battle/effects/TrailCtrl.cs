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
        (_updateTime, _updateDuration, _heightPerUnit) = (0f, 1f, 1f);
    }

    /// <summary>Starts the movement.</summary>
    /// <param name="duration">Duration in seconds.</param>
    public void BeginCtrlTrail(Vector3 begin, Vector3 end, float duration)
    {
        (_beginPos, _endPos, _updateTime, _updateDuration, _isUpdateTrail) = (begin, end, 0f, duration, true);
        var last = _trailCurve.Evaluate(1f) - Middle;
        _heightPerUnit = MathF.Abs(last) < ConstantDefine.kFloatEpsilon ? 1f : (end.Y - begin.Y) / last;
        Transform.Position = begin;
    }

    /// <summary>Returns the rotation that belongs to a movement by r to the right and by v forwards.</summary>
    public static Quaternion CalcRot(float r, float v)
    {
        Vector3 way = new(r, 0f, v);
        return way.LengthSquared() < ConstantDefine.kSqrDistEpsilon ? Quaternion.Identity : Rotation.Euler(0f, 0f, TransformUtil.CalcAngleDegreeByDir(way));
    }

    protected override void OnFrame()
    {
        if (!_isUpdateTrail) return;
        _updateTime += Clock.Delta;
        if (_updateTime >= _updateDuration)
        {
            Transform.Position = PlaceAt(1f);
            return;
        }
        var place = PlaceAt(_updateTime / _updateDuration);
        var way = place - Transform.Position;
        Transform.Position = place;
        if (way != Vector3.Zero) Transform.Rotation = Rotation.Look(way, Vector3.UnitY);
    }

    Vector3 PlaceAt(float ratio) =>
        Vector3.Lerp(_beginPos, _endPos, ratio) with { Y = _beginPos.Y + _heightPerUnit * (_trailCurve.Evaluate(ratio) - Middle) };
}
