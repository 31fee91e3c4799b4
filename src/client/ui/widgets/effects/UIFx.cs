namespace Trelm.UI;

/// <summary>
/// A widget for a particle effect. It gives the effect a render queue, so that it is drawn between the other widgets of the panel, and
/// scales the effect to the screen.
/// </summary>
[Exposed]
public sealed class UIFx : Widget
{
    /// <summary>Height of the reference screen divided by its width.</summary>
    const float ReferenceAspect = 16f / 9f;

    /// <summary>The renderer of the effect.</summary>
    [NotExposed] public Renderer? mRender;

    /// <summary>True to scale the effect once at its start, so that it fits the height of the camera and the shape of the screen.</summary>
    public bool bEableStartAdjustScale = true;

    /// <summary>True to scale the effect again in every frame, because the camera or the screen may have changed.</summary>
    public bool bEableUpdate;

    /// <summary>
    /// True to give this effect its own copy of the material. The material stores the render queue, so effects that need different queues
    /// cannot share a material.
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

    /// <summary>
    /// Scales the effect for the current height of the camera. On a screen that is narrower than the reference screen, it becomes smaller.
    /// Each call starts from the current scale, so <see cref="Rescale"/> resets the scale before.
    /// </summary>
    [NotExposed]
    public void AdjustScale()
    {
        if (scaleParam != Vector4.Zero && Camera.Main is { } camera)
        {
            float lowHeight = scaleParam.X, highHeight = scaleParam.Y;
            float scaleAtLow = scaleParam.Z, scaleAtHigh = scaleParam.W;
            var cameraHeight = camera.Transform.Position.Y;
            // 0 at the low height and 1 at the high one. The scale continues to change beyond both.
            var share = highHeight == lowHeight ? 0f : (cameraHeight - lowHeight) / (highHeight - lowHeight);
            Transform.LocalScale = new(scaleAtLow + share * (scaleAtHigh - scaleAtLow));
        }
        // An effect in the world has no screen root, so there is no screen scale or aspect ratio to correct for.
        if (Object.GetAbove<ScreenRoot>() is not { } root) return;
        // Replace the local scale with the scale relative to the root. So the scales of the objects in between count twice: here, and
        // because these objects are parents of the effect. Existing effects may rely on their size, so keep it that way.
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

    /// <summary>Resets the scale to the initial one, and then adjusts it again.</summary>
    void Rescale()
    {
        if (cachedParticleSystem is null) return;
        Transform.LocalScale = initScale;
        AdjustScale();
    }
}
