namespace Trelm.Battle;

/// <summary>A texture that glides over its mesh.</summary>
public sealed class CustomProp_UV
{
    public bool Active;

    /// <summary>Seconds for which the material's own place stays.</summary>
    public float Delay;
    public Vector2 Tiling = Vector2.One, Offset;

    /// <summary>Textures a second.</summary>
    public Vector2 Speed;

    float m_Delay;
    Vector2 m_AccumulatedSpeed;

    public void Init() => (m_Delay, m_AccumulatedSpeed) = (Delay, Vector2.Zero);

    public void Update(PropertyBlock block, float deltaTime)
    {
        if (m_Delay > 0f)
        {
            m_Delay -= deltaTime;
            return;
        }
        m_AccumulatedSpeed += Speed * deltaTime;
        var offset = Offset + m_AccumulatedSpeed;
        block.SetVector(FX_Const.PropID_MainTexST, new(Tiling.X, Tiling.Y, offset.X, offset.Y));
    }
}
