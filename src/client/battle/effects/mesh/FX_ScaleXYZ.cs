namespace Trelm.Battle;

/// <summary>
/// Scales its object from its original size to a target size. Each axis has its own curve for the progress over the time.
/// </summary>
public sealed class FX_ScaleXYZ : FX_Motion
{
    /// <summary>True when the target is added to the original scale.</summary>
    public bool Addition;
    public Vector3 Target = Vector3.One;
    public Curve CurveX = new(FX_Const.defaultKeyFrames), CurveY = new(FX_Const.defaultKeyFrames), CurveZ = new(FX_Const.defaultKeyFrames);

    Vector3 m_OriginalLocalScale;

    public override void RecordInit() => m_OriginalLocalScale = Transform.LocalScale;

    public override void Init()
    {
        base.Init();
        Transform.LocalScale = m_OriginalLocalScale;
    }

    /// <summary>Sets the scale for a point in time, separately for each axis.</summary>
    protected override void Move(float time)
    {
        var start = m_OriginalLocalScale;
        var end = Addition ? start + Target : Target;
        Transform.LocalScale = new(
            Maths.Lerp(start.X, end.X, CurveX.Evaluate(time)),
            Maths.Lerp(start.Y, end.Y, CurveY.Evaluate(time)),
            Maths.Lerp(start.Z, end.Z, CurveZ.Evaluate(time)));
    }
}
