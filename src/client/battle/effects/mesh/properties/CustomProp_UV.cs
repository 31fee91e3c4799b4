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

    /// <summary>Seconds until the texture begins to move.</summary>
    float m_RemainingDelay;

    /// <summary>How far the texture has moved since the start.</summary>
    Vector2 m_Movement;

    public void Init()
    {
        m_RemainingDelay = Delay;
        m_Movement = Vector2.Zero;
    }

    /// <summary>Moves the texture and writes its position, unless the delay is still running.</summary>
    public void Update(PropertyBlock block, float deltaTime)
    {
        if (m_RemainingDelay > 0f)
        {
            m_RemainingDelay -= deltaTime;
            return;
        }
        m_Movement += Speed * deltaTime;
        var offset = Offset + m_Movement;
        block.SetVector(FX_Const.PropID_MainTexST, new(Tiling.X, Tiling.Y, offset.X, offset.Y));
    }
}
