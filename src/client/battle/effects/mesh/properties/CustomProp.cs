namespace Trelm.Battle;

/// <summary>A shader property that an effect animates.</summary>
public abstract class CustomProp
{
    /// <summary>Index of the property in <see cref="FX_Const.SerializedIDToPropID"/>.</summary>
    public int Id;

    /// <summary>Seconds before the animation starts. Until then, the value of the material is used.</summary>
    public float Delay;

    float m_Delay;

    protected ShaderProperty Property => FX_Const.SerializedIDToPropID[Id];

    public virtual void Init() => m_Delay = Delay;

    public void Update(PropertyBlock block, float deltaTime)
    {
        if (m_Delay > 0f) m_Delay -= deltaTime;
        else Write(block, deltaTime);
    }

    protected abstract void Write(PropertyBlock block, float deltaTime);
}
