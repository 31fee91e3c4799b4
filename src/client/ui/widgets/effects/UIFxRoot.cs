namespace Trelm.UI;

/// <summary>An image that gives all particle effects on and below its object the image's own place in the drawing order.</summary>
public sealed class UIFxRoot : UIImage
{
    static readonly List<Renderer> renderers = [];

    public int renderQueue = 3000;

    public override void OnPanelRebuild()
    {
        if (batch is not { } ownBatch) return;
        renderQueue = ownBatch.renderQueue;
        renderers.Clear();
        Object.GetAllBelow(renderers);
        foreach (var renderer in renderers)
        {
            if (renderer.SharedMaterial is { } material) material.RenderQueue = renderQueue;
            if (renderer is ParticleRenderer { TrailMaterial: { } trail }) trail.RenderQueue = renderQueue;
        }
    }
}
