namespace Trelm.Battle;

/// <summary>Scales its object from a start size to an end size, which is chosen at random between two sizes.</summary>
public sealed class FX_Scale : FX_Motion
{
    public Vector3 StartSize, EndSize1, EndSize2;
    public Curve Curve = new(FX_Const.defaultKeyFrames);

    Vector3 m_EndSize;

    public override void Init()
    {
        base.Init();
        Transform.LocalScale = StartSize;
        m_EndSize = Maths.Lerp(EndSize1, EndSize2, RandomSource.Range(0.001f, 1f));
    }

    protected override void Move(float time) => Transform.LocalScale = Maths.Lerp(StartSize, m_EndSize, Curve.Evaluate(time));
}
