namespace Trelm.Battle;

/// <summary>A shader property that an effect animates.</summary>
public abstract class CustomProp
{
    /// <summary>Index of the property in <see cref="FX_Const.SerializedIDToPropID"/>.</summary>
    public int Id;

    /// <summary>Seconds before the animation starts. Until then, the value of the material is used.</summary>
    public float Delay;

    /// <summary>Seconds until the animation starts, counted down from <see cref="Delay"/>.</summary>
    float m_Delay;

    protected ShaderProperty Property => FX_Const.SerializedIDToPropID[Id];

    /// <summary>Returns to the start of the animation.</summary>
    public virtual void Init() => m_Delay = Delay;

    /// <summary>Advances the animation and writes the current value, unless the delay is still running.</summary>
    public void Update(PropertyBlock block, float deltaTime)
    {
        if (m_Delay > 0f) m_Delay -= deltaTime;
        else Write(block, deltaTime);
    }

    /// <summary>Advances the animation and writes the current value of the property.</summary>
    protected abstract void Write(PropertyBlock block, float deltaTime);
}
