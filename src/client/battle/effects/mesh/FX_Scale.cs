namespace Trelm.Battle;

/// <summary>Scales its object from a start size to an end size. The end size is a random one between two limits.</summary>
public sealed class FX_Scale : FX_Motion
{
    public Vector3 StartSize, EndSize1, EndSize2;

    /// <summary>The progress over the time: 0 is the start size and 1 the end size.</summary>
    public Curve Curve = new(FX_Const.defaultKeyFrames);

    /// <summary>The end size that was chosen for this use of the effect.</summary>
    Vector3 m_EndSize;

    public override void Init()
    {
        base.Init();
        Transform.LocalScale = StartSize;
        m_EndSize = Maths.Lerp(EndSize1, EndSize2, RandomSource.Range(0.001f, 1f));
    }

    protected override void Move(float time) => Transform.LocalScale = Maths.Lerp(StartSize, m_EndSize, Curve.Evaluate(time));
}
