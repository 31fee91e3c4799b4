namespace Trelm.Battle;

/// <summary>Moves its object from where it stands to a place below the same parent.</summary>
public sealed class FX_Transition : FX_Motion
{
    /// <summary>The target counts from the start.</summary>
    public bool Addition;
    public Vector3 Target;
    public Curve Curve = new(FX_Const.defaultKeyFrames);

    Vector3 m_OriginalLocalPos;

    public override void RecordInit() => m_OriginalLocalPos = Transform.LocalPosition;

    public override void Init()
    {
        base.Init();
        Transform.LocalPosition = m_OriginalLocalPos;
    }

    protected override void Move(float time) =>
        Transform.LocalPosition = Maths.Lerp(m_OriginalLocalPos, Addition ? m_OriginalLocalPos + Target : Target, Curve.Evaluate(time));
}
