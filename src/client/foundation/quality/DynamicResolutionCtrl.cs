namespace Trelm.Foundation;

/// <summary>
/// Draws the world at a lower resolution: one camera draws into a texture smaller than the screen, which is then stretched over it.
/// </summary>
public sealed class DynamicResolutionCtrl : SingletonT<DynamicResolutionCtrl>
{
    /// <summary>The viewport to which the camera is reset. It fills the whole target.</summary>
    static readonly Rect resetView = new(0f, 0f, 1f, 1f);
    static readonly ShaderProperty scalingId = "_DynamicScaling";

    RenderTexture? dynamicRT;
    Camera? renderCamera;
    FeatureDynamicResolution dynamicResolution = null!;

    /// <summary>Part of the texture into which the camera draws, in fractions of the texture's size.</summary>
    Rect renderView = resetView;
    (int Width, int Height) lastScreenSize;
    bool needRecreateRT;
    float dynamicScaling;

    /// <summary>
    /// Part of the texture that is used, from 0 to 1 of its width and its height. A lower value reduces the resolution without creating
    /// another texture.
    /// </summary>
    public float dynamicScale
    {
        get => dynamicScaling;
        set
        {
            if (dynamicScaling == value) return;
            dynamicScaling = value;
            renderView = new(0f, 0f, value, value);
            ShaderGlobals.SetFloat(scalingId, value);
        }
    }

    public void SetRenderCamera(Camera? camera) => renderCamera = camera;

    /// <summary>Registers for changes of the quality level, and for the drawing of cameras.</summary>
    public override void OnCreate()
    {
        var quality = QualityCtrlMgr.Instance;
        dynamicResolution = quality.GetFeature<FeatureDynamicResolution>(FeatureType.DynamicResolution)!;
        quality.RegistChangeEvent(FeatureType.DynamicResolution, _ => needRecreateRT = true);
        // This calls the new listener, so that the texture is created for the current level.
        quality.RefreshFeature(FeatureType.DynamicResolution);
        dynamicScale = 1f;
        Camera.BeforeRender += onPreRender;
        Camera.AfterRender += onPostRender;
    }

    public override void OnDestroy()
    {
        Camera.BeforeRender -= onPreRender;
        Camera.AfterRender -= onPostRender;
        EngineObject.DestroyNow(dynamicRT);
    }

    /// <summary>Makes the camera draw into the texture instead of the screen.</summary>
    void onPreRender(Camera camera)
    {
        if (renderCamera == null || camera != renderCamera) return;
        CheckDynamicRT(camera);
        if (dynamicRT == null) return;
        camera.Viewport = renderView;
        camera.Target = dynamicRT;
    }

    /// <summary>Stretches the texture over the screen after the camera has drawn.</summary>
    void onPostRender(Camera camera)
    {
        if (renderCamera == null || camera != renderCamera || dynamicRT == null) return;
        camera.Target = null;
        // The viewport is the part of the texture that the camera has just drawn. Remember it for Blit before the viewport is reset.
        renderView = camera.Viewport;
        camera.Viewport = resetView;
        // The camera has cleared its texture, but not the screen. Clear the screen here, because drawing never changes its alpha and the
        // window would otherwise not be opaque.
        Graphics.Clear(Color.Black, depth: false);
        // Enlarge the drawn part of the texture to the size of the screen.
        Graphics.Blit(dynamicRT, null, renderView.Size, Vector2.Zero);
    }

    /// <summary>
    /// Recreates or removes the texture when the quality level or the size of the screen has changed. The caller lets the camera draw into
    /// the new texture.
    /// </summary>
    void CheckDynamicRT(Camera camera)
    {
        var screenSize = (Screen.Width, Screen.Height);
        if (!needRecreateRT && lastScreenSize == screenSize) return;
        needRecreateRT = false;
        lastScreenSize = screenSize;
        if (dynamicResolution.level == FeatureLevel.Off)
        {
            EngineObject.DestroyNow(dynamicRT);
            dynamicRT = null;
            camera.Target = null;
            camera.Viewport = resetView;
            return;
        }

        // The share of the screen's width and height that the texture has.
        var scale = dynamicResolution.level switch { FeatureLevel.Low => 0.7f, FeatureLevel.Middle => 0.9f, _ => 1f };
        // Multiply in single precision: in double precision, 1920 * 0.7f falls just short of 1344 and would be cut to 1343.
        var width = Math.Max(1, (int)(Screen.Width * scale));
        var height = Math.Max(1, (int)(Screen.Height * scale));
        var hasRightSize = dynamicRT != null && dynamicRT.Width == width && dynamicRT.Height == height;
        if (hasRightSize) return;
        EngineObject.DestroyNow(dynamicRT);
        dynamicRT = new(width, height, depthBits: 24) { Name = "[Dynamic-RT]", Filter = TextureFilter.Bilinear };
    }
}
