namespace Trelm.Battle;

/// <summary>Makes a blood stain on the ground grow from its middle, each time its object is enabled.</summary>
public sealed class GroundBlood : Component
{
    /// <summary>Value of the shader's mask that hides the stain.</summary>
    const float Hidden = -1f;

    /// <summary>Value of the shader's mask that shows the whole stain.</summary>
    const float Complete = 1f;

    static readonly int mask = ShaderProperty.Id("_MaskValue");

    /// <summary>Seconds until the stain has its full size.</summary>
    public float m_spreadTime = 1f;

    float m_maskValue = Hidden;
    Renderer? m_renderer;

    protected override void OnCreated() => m_renderer = Get<Renderer>();
    protected override void OnEnabled() => SetMask(Hidden);

    /// <summary>Lets the stain grow until it has its full size.</summary>
    protected override void OnFrame()
    {
        if (m_maskValue >= Complete) return;
        if (m_spreadTime <= 0f)
        {
            SetMask(Complete);
            return;
        }
        var growth = (Complete - Hidden) * Clock.Delta / m_spreadTime;
        SetMask(MathF.Min(m_maskValue + growth, Complete));
    }

    /// <summary>Sets how much of the stain is visible, from <see cref="Hidden"/> to <see cref="Complete"/>.</summary>
    void SetMask(float value)
    {
        m_maskValue = value;
        if (m_renderer.IsAlive()) m_renderer.Material?.SetFloat(mask, value);
    }
}
