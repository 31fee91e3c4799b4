namespace Trelm.UI;

/// <summary>Holds a place among the widgets of a panel for a particle effect, and scales the effect to the screen.</summary>
[Exposed]
public sealed class UIFx : Widget
{
    const float ReferenceAspect = 16f / 9f;

    [NotExposed] public Renderer? mRender;
    public bool bEableStartAdjustScale = true, bEableUpdate;

    /// <summary>Uses materials that belong to this effect alone: effects at different places in the order cannot share them.</summary>
    public bool bIsInstanceMaterial;

    /// <summary>Taken again before each scaling.</summary>
    public Vector3 initScale = Vector3.One;

    /// <summary>The panel's clipping reaches the effect's material, whose shader has to follow it.</summary>
    public bool isAdaptClipShader;

    /// <summary>Two heights of the main camera and the scales there; all zero for an effect that does not follow it.</summary>
    public Vector4 scaleParam;

    ParticleRenderer? mTrailRender;
    ParticleSystem? ps_;

    public ParticleSystem? cachedParticleSystem => ps_ ??= Get<ParticleSystem>();

    public override Material? material
    {
        get => !mRender.IsAlive() ? null : App.IsPlaying && bIsInstanceMaterial ? mRender.Material : mRender.SharedMaterial;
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
            var (low, high, scaleAtLow, scaleAtHigh) = (scaleParam.X, scaleParam.Y, scaleParam.Z, scaleParam.W);
            var share = high == low ? 0f : (camera.Transform.Position.Y - low) / (high - low);
            Transform.LocalScale = new(scaleAtLow + share * (scaleAtHigh - scaleAtLow));
        }
        // in the world there is none to make up for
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
