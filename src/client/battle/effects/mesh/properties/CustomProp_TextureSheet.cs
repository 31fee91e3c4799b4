namespace Trelm.Battle;

/// <summary>Shows the pictures of a texture one after another. The texture contains them in rows and columns.</summary>
public sealed class CustomProp_TextureSheet
{
    public bool Active;

    /// <summary>Duration of the animation in seconds, or 0 to show a single picture.</summary>
    public float Duration;

    /// <summary>Number of columns and rows in the texture.</summary>
    public int TileX = 1, TileY = 1;

    /// <summary>Range for the first picture, which is chosen at random. The end of the range is not included.</summary>
    public int StartFrame, EndFrame;

    /// <summary>Number of pictures that are shown during the animation.</summary>
    public int FrameCount;
    public Curve Curve = new(FX_Const.defaultKeyFrames);

    int m_StartFrame;
    float m_ElapsedTime;

    /// <summary>Returns to the start of the animation, with another random first picture.</summary>
    public void Init()
    {
        m_StartFrame = RandomSource.Range(StartFrame, EndFrame);
        m_ElapsedTime = 0f;
    }

    /// <summary>Advances the animation and selects the current picture.</summary>
    public void Update(PropertyBlock block, float deltaTime)
    {
        var frame = m_StartFrame;
        if (Duration > 0f && FrameCount > 0)
        {
            m_ElapsedTime += deltaTime;
            // The curve ends at 1. Subtract a little, so that this still selects the last picture.
            frame += (int)((Curve.Evaluate(m_ElapsedTime / Duration) - 0.01f) * FrameCount);
        }
        block.SetVector(FX_Const.PropID_MainTexST, FlipBook.Place(TileX, TileY, frame));
    }
}
