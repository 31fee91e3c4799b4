namespace Trelm.UI;

/// <summary>Gives a particle effect a place in the drawing order of a panel's widgets, and scales the effect to the screen.</summary>
[Exposed]
public sealed class UIFx : Widget
{
    const float ReferenceAspect = 16f / 9f;

    [NotExposed] public Renderer? mRender;
    public bool bEableStartAdjustScale = true, bEableUpdate;

    /// <summary>
    /// True to give this effect its own copy of the material. The material stores the place in the drawing order, so effects at different
    /// places cannot share one.
    /// </summary>
    public bool bIsInstanceMaterial;

    /// <summary>The scale from which each adjustment to the screen starts.</summary>
    public Vector3 initScale = Vector3.One;

    /// <summary>True to pass the panel's clip region to the effect's material, whose shader has to support clipping.</summary>
    public bool isAdaptClipShader;

    /// <summary>
    /// Scales the effect with the height of the main camera: X and Y are two camera heights, Z and W the scales of the effect there. All
    /// zero when the scale does not depend on the camera.
    /// </summary>
    public Vector4 scaleParam;

    ParticleRenderer? mTrailRender;
    ParticleSystem? ps_;

    public ParticleSystem? cachedParticleSystem => ps_ ??= Get<ParticleSystem>();

    public override Material? material
    {
        get
        {
            if (!mRender.IsAlive()) return null;
            var usesOwnCopy = App.IsPlaying && bIsInstanceMaterial;
            return usesOwnCopy ? mRender.Material : mRender.SharedMaterial;
        }
        set => base.material = value;
    }

    public override Texture? mainTexture { get => material?.MainTexture; set => base.mainTexture = value; }
    public override Material? trailMaterial => (mTrailRender ??= Get<ParticleRenderer>())?.TrailMaterial;
    public override bool IsOnlySortRenderQueue => true;
    public override bool IsAdaptClipShader => isAdaptClipShader;
    public override int minWidth => 0;
    public override int minHeight => 0;

    [NotExposed]
    public void AdjustScale()
    {
        if (scaleParam != Vector4.Zero && Camera.Main is { } camera)
        {
            float lowHeight = scaleParam.X, highHeight = scaleParam.Y;
            float scaleAtLow = scaleParam.Z, scaleAtHigh = scaleParam.W;
            var cameraHeight = camera.Transform.Position.Y;
            var share = highHeight == lowHeight ? 0f : (cameraHeight - lowHeight) / (highHeight - lowHeight);
            Transform.LocalScale = new(scaleAtLow + share * (scaleAtHigh - scaleAtLow));
        }
        // An effect in the world has no screen root, so there is no screen scale or aspect ratio to correct for.
        if (Object.GetAbove<ScreenRoot>() is not { } root) return;
        var scale = Transform.WorldScale / root.Transform.LocalScale;
        var aspect = (float)Screen.Height / Screen.Width;
        Transform.LocalScale = aspect > ReferenceAspect ? scale * (ReferenceAspect / aspect) : scale;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        if (!mRender.IsAlive()) mRender = Get<Renderer>();
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        if (bEableStartAdjustScale) Rescale();
    }

    protected override void OnUpdate()
    {
        if (bEableUpdate) Rescale();
    }

    void Rescale()
    {
        if (cachedParticleSystem is null) return;
        Transform.LocalScale = initScale;
        AdjustScale();
    }
}
