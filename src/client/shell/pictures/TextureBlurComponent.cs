using Trelm.Foundation;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>Blurs the texture of the image on its object, or a screenshot, with a strength that scripts set.</summary>
public sealed class TextureBlurComponent : Component
{
    /// <summary>From this strength on, the blurred texture is shown directly instead of a mixture.</summary>
    const float FullLerp = 0.99f;

    /// <summary>The components that show the screenshot. They share one texture, which is released with the last of them.</summary>
    static readonly HashSet<TextureBlurComponent> onScreenshot = [];

    static TextureBlurComponent() => App.RunEnded += onScreenshot.Clear;

    public TextureFormat formatRT = TextureFormat.Rgba32;

    /// <summary>Strength of the blur: 0 shows the original texture, 1 the blurred one.</summary>
    [Exposed] public float _lerp;

    /// <summary>Factor by which the texture is reduced before it is blurred.</summary>
    public int _downSample = 3;

    /// <summary>Number of times that the texture is blurred.</summary>
    public int _iterations = 2;

    /// <summary>Distance in pixels by which each blur reaches farther than the previous one.</summary>
    public float _blurSpread = 0.6f;

    /// <summary>The texture without blur.</summary>
    Texture? _oriTexture;

    /// <summary>The image on this object, which shows the result.</summary>
    UIImage? _objUITexture;

    /// <summary>The completely blurred texture.</summary>
    RenderTexture? _blurRT;

    /// <summary>A mixture of the original and the blurred texture.</summary>
    RenderTexture? _lerpRT;

    [Exposed]
    public void SetLerp(float num)
    {
        _lerp = num;
        LerpImage();
    }

    /// <summary>Takes a screenshot at the end of this frame and shows it blurred.</summary>
    [Exposed]
    public void TryBlurManually() => LuaAssistantCommonUtil.CaptureScreenCapture(() =>
    {
        if (this.IsAlive()) DoBlur();
    });

    /// <summary>Shows the latest screenshot, blurred.</summary>
    [Exposed]
    public void DoBlur()
    {
        _oriTexture = LuaAssistantCommonUtil.screenshot;
        if (onScreenshot.Add(this) && _objUITexture.IsAlive()) _objUITexture.onFilled += CropToImage;
        InitTextures();
    }

    /// <summary>Creates the blurred texture from the original one and shows it with the current strength.</summary>
    public void InitTextures()
    {
        if (!_oriTexture.IsAlive()) return;
        var divisor = Math.Max(1, _downSample);
        var width = RoundUpToEven(_oriTexture.Width / divisor);
        var height = RoundUpToEven(_oriTexture.Height / divisor);
        GetTexture(ref _blurRT, "[TextureBlur-BlurRT]");
        GetTexture(ref _lerpRT, "[TextureBlur-LerpRT]");
        Pictures.Soften(_oriTexture, _blurRT!, _iterations, _blurSpread);
        LerpImage();

        // UIImage leaves an empty row beside a texture of odd size. This texture is shown enlarged, so the row would be visible.
        static int RoundUpToEven(int size) => Math.Max(1, size + (size & 1));

        void GetTexture(ref RenderTexture? texture, string name)
        {
            var isReusable = texture != null && texture.Width == width && texture.Height == height && texture.Format == formatRT;
            // GetResource() leaves a reusable texture as it is. Any other one would go back to the pool and keep its memory, so destroy it
            // first.
            if (!isReusable) RenderTexturePool.Instance.Destroy(ref texture);
            RenderTexturePool.Instance.GetResource(ref texture, width, height, formatRT, d: RenderTexturePool.NoDepthBuffer, mipmap: false);
            texture.Name = name;
        }
    }

    protected override void OnCreated()
    {
        _objUITexture = Get<UIImage>();
        _oriTexture = _objUITexture?.mainTexture;
    }

    protected override void OnDestroyed()
    {
        RenderTexturePool.Instance.Destroy(ref _lerpRT);
        RenderTexturePool.Instance.Destroy(ref _blurRT);
        if (onScreenshot.Remove(this) && onScreenshot.Count == 0) LuaAssistantCommonUtil.ReleaseScreenCapture();
    }

    /// <summary>
    /// Crops the texture to the proportions of the image. The window may be resized while the screenshot is shown, which would stretch it.
    /// </summary>
    /// <param name="first">Index of the image's first corner in the lists.</param>
    void CropToImage(Widget image, int first, List<Vector3> verts, List<Vector2> uvs, List<Color> cols)
    {
        if (!_oriTexture.IsAlive()) return;
        // Aspect ratio of the image divided by that of the texture. Below 1, the texture is too wide, and above 1, it is too high.
        var relativeAspect = (float)image.width / image.height * _oriTexture.Height / _oriTexture.Width;
        var visiblePart = new Vector2(MathF.Min(relativeAspect, 1f), MathF.Min(1f / relativeAspect, 1f));
        var centre = new Vector2(0.5f);
        for (var i = first; i < uvs.Count; i++) uvs[i] = centre + (uvs[i] - centre) * visiblePart;
    }

    /// <summary>Shows the original texture, the blurred one or a mixture, depending on the strength.</summary>
    void LerpImage()
    {
        if (!_objUITexture.IsAlive() || !_oriTexture.IsAlive() || !_blurRT.IsAlive() || !_lerpRT.IsAlive()) return;
        if (_lerp <= 0f) _objUITexture.mainTexture = _oriTexture;
        else if (_lerp >= FullLerp) _objUITexture.mainTexture = _blurRT;
        else
        {
            var isBlended = Pictures.Blend(_oriTexture, _blurRT, _lerp, _lerpRT);
            _objUITexture.mainTexture = isBlended ? _lerpRT : _oriTexture;
        }
    }
}
