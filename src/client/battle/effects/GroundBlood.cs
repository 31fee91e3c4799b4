namespace Trelm.Battle;

/// <summary>Makes a blood stain on the ground grow from its middle, each time its object is enabled.</summary>
public sealed class GroundBlood : Component
{
    const float Nothing = -1f, All = 1f;

    static readonly int mask = ShaderProperty.Id("_MaskValue");

    /// <summary>Seconds until the stain has its full size.</summary>
    public float m_spreadTime = 1f;

    float m_maskValue = Nothing;
    Renderer? m_renderer;

    protected override void OnCreated() => m_renderer = Get<Renderer>();
    protected override void OnEnabled() => Show(Nothing);

    protected override void OnFrame()
    {
        if (m_maskValue < All) Show(m_spreadTime > 0f ? MathF.Min(m_maskValue + (All - Nothing) * Clock.Delta / m_spreadTime, All) : All);
    }

    void Show(float value)
    {
        m_maskValue = value;
        if (m_renderer.IsAlive()) m_renderer.Material?.SetFloat(mask, value);
    }
}
