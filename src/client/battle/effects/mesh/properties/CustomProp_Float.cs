namespace Trelm.Battle;

/// <summary>Animates a number: it is constant or follows a curve.</summary>
public sealed class CustomProp_Float : CustomProp
{
    public float Duration, Value;
    public FX_CustomPropertiesTransfer.ControlMode Mode;
    public Curve Curve = new(FX_Const.defaultKeyFrames);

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
        var isConstant = Mode == FX_CustomPropertiesTransfer.ControlMode.Constant;
        block.SetFloat(Property, isConstant ? Value : Curve.Evaluate(time));
    }
}
