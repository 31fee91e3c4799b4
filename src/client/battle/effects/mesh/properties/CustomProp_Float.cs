namespace Trelm.Battle;

/// <summary>Animates a number: it is constant or follows a curve.</summary>
public sealed class CustomProp_Float : CustomProp
{
    /// <summary>Duration of the curve in seconds. With 0, only its end is used.</summary>
    public float Duration;

    /// <summary>The constant value.</summary>
    public float Value;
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
