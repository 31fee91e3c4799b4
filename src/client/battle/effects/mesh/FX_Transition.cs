namespace Trelm.Battle;

/// <summary>Moves its object from its original position to another one. Both are relative to the parent object.</summary>
public sealed class FX_Transition : FX_Motion
{
    /// <summary>True when the target is added to the original position.</summary>
    public bool Addition;
    public Vector3 Target;

    /// <summary>The progress of the movement over the time: 0 is the original position and 1 the target.</summary>
    public Curve Curve = new(FX_Const.defaultKeyFrames);

    Vector3 m_OriginalLocalPos;

    public override void RecordInit() => m_OriginalLocalPos = Transform.LocalPosition;

    public override void Init()
    {
        base.Init();
        Transform.LocalPosition = m_OriginalLocalPos;
    }

    protected override void Move(float time)
    {
        var start = m_OriginalLocalPos;
        var end = Addition ? start + Target : Target;
        Transform.LocalPosition = Maths.Lerp(start, end, Curve.Evaluate(time));
    }
}
