namespace Trelm.Battle;

/// <summary>Pictures of one texture, one after another.</summary>
public sealed class CustomProp_TextureSheet
{
    public bool Active;

    /// <summary>0 for a picture that stays.</summary>
    public float Duration;
    public int TileX = 1, TileY = 1;

    /// <summary>It begins somewhere between the two, the second one left out.</summary>
    public int StartFrame, EndFrame;
    public int FrameCount;
    public Curve Curve = new(FX_Const.defaultKeyFrames);

    int m_StartFrame;
    float m_ElapsedTime;

    public void Init() => (m_StartFrame, m_ElapsedTime) = (RandomSource.Range(StartFrame, EndFrame), 0f);

    public void Update(PropertyBlock block, float deltaTime)
    {
        var frame = m_StartFrame;
        if (Duration > 0f && FrameCount > 0)
        {
            m_ElapsedTime += deltaTime;
            // the end of the curve still belongs to the last picture
            frame += (int)((Curve.Evaluate(m_ElapsedTime / Duration) - 0.01f) * FrameCount);
        }
        block.SetVector(FX_Const.PropID_MainTexST, FlipBook.Place(TileX, TileY, frame));
    }
}
