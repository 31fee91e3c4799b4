namespace Trelm.Shell;

/// <summary>
/// Blurs the picture of a camera with a strength that scripts set. Only the first picture is blurred, and then blended over all later ones.
/// </summary>
public sealed class CameraBlurEffect : Component, IImageEffect
{
    /// <summary>Selects the picture that the effect blends over the pictures of the camera.</summary>
    public enum BlurType
    {
        None,

        /// <summary>The picture that the camera drew when the effect began, blurred.</summary>
        Gaussian,

        /// <summary>An empty picture, which fades out the pictures of the camera.</summary>
        Transparent,
    }

    /// <summary>The effect is disabled up to this strength.</summary>
    const float LeastLerp = 0.01f;

    /// <summary>Factor by which the picture is reduced before it is blurred.</summary>
    [Exposed] public int _downSample = 1;

    /// <summary>Number of times that the picture is blurred.</summary>
    [Exposed] public int _iterations = 3;

    /// <summary>Distance in pixels by which each blur reaches farther than the previous one.</summary>
    [Exposed] public float _blurSpread = 0.6f;

    /// <summary>Strength of the effect: 0 shows the camera's picture, 1 the blurred one.</summary>
    [Exposed] public float _lerp;

    /// <summary>Has no effect, but scripts may set it.</summary>
    [Exposed] public float _alpha;

    [Serialised] BlurType m_blurType;

    /// <summary>The picture that is blended over the camera's pictures, or null until the next frame creates it.</summary>
    RenderTexture? m_blurTexture;

    /// <summary>
    /// Sets the <see cref="BlurType"/>. A new type discards the blurred picture, so that the next frame creates another one.
    /// </summary>
    [Exposed]
    public void SetBlurType(int type)
    {
        if ((BlurType)type == m_blurType) return;
        m_blurType = (BlurType)type;
        DestroyNow(m_blurTexture);
    }

    /// <summary>Sets the strength of the effect, and disables the effect when it would be invisible.</summary>
    [Exposed]
    public void SetLerp(float num)
    {
        _lerp = num;
        Enabled = num > LeastLerp;
    }

    /// <summary>Turns the effect off and discards the blurred picture.</summary>
    [Exposed]
    public void Reset()
    {
        SetLerp(0f);
        DestroyNow(m_blurTexture);
    }

    /// <summary>
    /// Called with each picture of the camera. The first call creates the texture to blend, which is the blurred picture or an empty one.
    /// All later calls blend this texture over the camera's picture, with the strength <see cref="_lerp"/>. Without a type, there is no
    /// texture: each call logs an error and shows the picture unchanged.
    /// </summary>
    /// <param name="target">Where to draw the result, or null for the screen.</param>
    public void OnImage(RenderTexture picture, RenderTexture? target)
    {
        if (m_blurTexture != null)
        {
            var isBlended = _lerp > 0f && Pictures.Blend(picture, m_blurTexture!, _lerp, target);
            // Without strength or shader, show the camera's picture as it is.
            if (!isBlended) Graphics.Blit(picture, target);
            return;
        }
        switch (m_blurType)
        {
            case BlurType.Gaussian:
                var divisor = Math.Max(1, _downSample);
                var width = Math.Max(1, picture.Width / divisor);
                var height = Math.Max(1, picture.Height / divisor);
                m_blurTexture = new(width, height);
                Graphics.Blit(picture, m_blurTexture);
                Pictures.Soften(m_blurTexture, m_blurTexture, _iterations, _blurSpread);
                // This frame shows only the blurred picture. The next frames mix it with the camera's picture, by the strength _lerp.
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
        // This frame shows the camera's picture unchanged. For BlurType.Transparent, the next frames blend the empty m_blurTexture over it,
        // so that the picture fades out.
        Graphics.Blit(picture, target);
    }

    protected override void OnDestroyed() => DestroyNow(m_blurTexture);
}
