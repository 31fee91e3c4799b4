namespace Trelm.Battle;

/// <summary>Animates a vector: each of its four numbers is constant or follows its own curve.</summary>
public sealed class CustomProp_Vector4 : CustomProp
{
    public float Duration;
    public FX_CustomPropertiesTransfer.ControlMode ModeX, ModeY, ModeZ, ModeW;
    public float ValueX, ValueY, ValueZ, ValueW;
    public Curve CurveX = new(FX_Const.defaultKeyFrames), CurveY = new(FX_Const.defaultKeyFrames), CurveZ = new(FX_Const.defaultKeyFrames), CurveW = new(FX_Const.defaultKeyFrames);

    float m_ElapsedTime;

    public override void Init()
    {
        base.Init();
        m_ElapsedTime = 0f;
    }

    protected override void Write(PropertyBlock block, float deltaTime)
    {
        m_ElapsedTime += deltaTime;
        var time = Duration <= 0f ? 1f : m_ElapsedTime / Duration;
        block.SetVector(Property, new(Pick(ModeX, ValueX, CurveX), Pick(ModeY, ValueY, CurveY), Pick(ModeZ, ValueZ, CurveZ), Pick(ModeW, ValueW, CurveW)));

        float Pick(FX_CustomPropertiesTransfer.ControlMode mode, float value, Curve curve) =>
            mode == FX_CustomPropertiesTransfer.ControlMode.Constant ? value : curve.Evaluate(time);
    }
}
