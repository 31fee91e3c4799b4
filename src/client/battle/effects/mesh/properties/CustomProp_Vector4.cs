namespace Trelm.Battle;

/// <summary>Animates a vector: each of its four numbers is constant or follows its own curve.</summary>
public sealed class CustomProp_Vector4 : CustomProp
{
    public float Duration;
    public FX_CustomPropertiesTransfer.ControlMode ModeX, ModeY, ModeZ, ModeW;
    public float ValueX, ValueY, ValueZ, ValueW;
    public Curve CurveX = new(FX_Const.defaultKeyFrames);
    public Curve CurveY = new(FX_Const.defaultKeyFrames);
    public Curve CurveZ = new(FX_Const.defaultKeyFrames);
    public Curve CurveW = new(FX_Const.defaultKeyFrames);

    float m_ElapsedTime;

    public override void Init()
    {
        base.Init();
        m_ElapsedTime = 0f;
    }

    /// <summary>Advances the time and writes the vector. With a duration of 0, each curve gives its end value.</summary>
    protected override void Write(PropertyBlock block, float deltaTime)
    {
        m_ElapsedTime += deltaTime;
        var time = Duration <= 0f ? 1f : m_ElapsedTime / Duration;
        block.SetVector(Property, new(
            ValueOf(ModeX, ValueX, CurveX),
            ValueOf(ModeY, ValueY, CurveY),
            ValueOf(ModeZ, ValueZ, CurveZ),
            ValueOf(ModeW, ValueW, CurveW)));

        float ValueOf(FX_CustomPropertiesTransfer.ControlMode mode, float value, Curve curve) =>
            mode == FX_CustomPropertiesTransfer.ControlMode.Constant ? value : curve.Evaluate(time);
    }
}
