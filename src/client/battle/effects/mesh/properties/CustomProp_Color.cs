namespace Trelm.Battle;

/// <summary>Animates a colour: it is constant or follows a gradient.</summary>
public sealed class CustomProp_Color : CustomProp
{
    /// <summary>Shortest and longest duration of the gradient in seconds. The actual duration is random.</summary>
    public Vector2 Duration;
    public bool Loop;
    public FX_CustomPropertiesTransfer.ControlMode Mode;
    public Color Color = Color.White;
    public Gradient Gradient = new();

    /// <summary>Seconds until the animation reaches the end of the gradient, counted down from <see cref="m_RealDuration"/>.</summary>
    float m_Duration;

    /// <summary>Duration of the gradient that was chosen for this use of the effect, in seconds.</summary>
    float m_RealDuration;

    public override void Init()
    {
        base.Init();
        m_Duration = m_RealDuration = RandomSource.Range(Duration.X, Duration.Y);
    }

    protected override void Write(PropertyBlock block, float deltaTime) =>
        block.SetColor(Property, Mode == FX_CustomPropertiesTransfer.ControlMode.Constant ? Color : Gradient.Evaluate(Advance(deltaTime)));

    /// <summary>Advances the time and returns the position in the gradient, from 0 to 1.</summary>
    float Advance(float deltaTime)
    {
        if (m_RealDuration <= 0f) return 1f;
        m_Duration -= deltaTime;
        if (m_Duration < 0f && Loop) m_Duration += m_RealDuration;
        return Maths.Clamp01(1f - m_Duration / m_RealDuration);
    }
}
