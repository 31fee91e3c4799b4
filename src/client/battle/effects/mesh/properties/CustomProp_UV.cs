namespace Trelm.Battle;

/// <summary>Moves a texture over its mesh at a constant speed.</summary>
public sealed class CustomProp_UV
{
    public bool Active;

    /// <summary>Seconds before the movement starts. Until then, the position from the material is used.</summary>
    public float Delay;

    /// <summary>How often the texture is repeated on the mesh.</summary>
    public Vector2 Tiling = Vector2.One;

    /// <summary>Position of the texture at the start.</summary>
    public Vector2 Offset;

    /// <summary>Speed in widths and heights of the texture per second.</summary>
    public Vector2 Speed;

    /// <summary>Seconds until the texture begins to move, counted down from <see cref="Delay"/>.</summary>
    float m_Delay;

    /// <summary>How far the texture has moved since the start, in widths and heights of the texture.</summary>
    Vector2 m_AccumulatedSpeed;

    public void Init()
    {
        m_Delay = Delay;
        m_AccumulatedSpeed = Vector2.Zero;
    }

    /// <summary>Moves the texture and writes its position, unless the delay is still running.</summary>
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
