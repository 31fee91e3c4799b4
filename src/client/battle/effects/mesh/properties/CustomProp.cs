namespace Trelm.Battle;

/// <summary>A shader value that an effect animates.</summary>
public abstract class CustomProp
{
    /// <summary>The value's place in <see cref="FX_Const.SerializedIDToPropID"/>.</summary>
    public int Id;

    /// <summary>Seconds for which the material's own value stays.</summary>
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
