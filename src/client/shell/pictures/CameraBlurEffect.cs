namespace Trelm.Shell;

/// <summary>Keeps one soft picture of what its camera sees, and lays it over the later ones as far as scripts want it.</summary>
public sealed class CameraBlurEffect : Component, IImageEffect
{
    public enum BlurType { None, Gaussian, Transparent }

    const float LeastLerp = 0.01f;

    /// <summary>The blur is worked out on a picture so many times smaller.</summary>
    [Exposed] public int _downSample = 1;
    [Exposed] public int _iterations = 3;
    [Exposed] public float _blurSpread = 0.6f;

    /// <summary>How much of the soft picture shows.</summary>
    [Exposed] public float _lerp;

    /// <summary>Kept for scripts.</summary>
    [Exposed] public float _alpha;

    [Serialised] BlurType m_blurType;
    RenderTexture? m_blurTexture;

    /// <summary>Another kind takes a new picture.</summary>
    [Exposed]
    public void SetBlurType(int type)
    {
        if ((BlurType)type == m_blurType) return;
        m_blurType = (BlurType)type;
        DestroyNow(m_blurTexture);
    }

    [Exposed]
    public void SetLerp(float num)
    {
        _lerp = num;
        Enabled = num > LeastLerp;
    }

    /// <summary>Forgets the picture.</summary>
    [Exposed]
    public void Reset()
    {
        SetLerp(0f);
        DestroyNow(m_blurTexture);
    }

    public void OnImage(RenderTexture picture, RenderTexture? target)
    {
        if (m_blurTexture != null)
        {
            if (_lerp <= 0f || !Pictures.Blend(picture, m_blurTexture!, _lerp, target)) Graphics.Blit(picture, target);
            return;
        }
        switch (m_blurType)
        {
            case BlurType.Gaussian:
                var divisor = Math.Max(1, _downSample);
                m_blurTexture = new(Math.Max(1, picture.Width / divisor), Math.Max(1, picture.Height / divisor));
                Graphics.Blit(picture, m_blurTexture);
                Pictures.Soften(m_blurTexture, m_blurTexture, _iterations, _blurSpread);
                Graphics.Blit(m_blurTexture, target);
                return;
            case BlurType.Transparent:
                m_blurTexture = new(picture.Width, picture.Height);
                Pictures.Empty(m_blurTexture);
                break;
            default:
                Log.Error("BlurType Error.BlurType = " + (int)m_blurType);
                break;
        }
        Graphics.Blit(picture, target);
    }

    protected override void OnDestroyed() => DestroyNow(m_blurTexture);
}
