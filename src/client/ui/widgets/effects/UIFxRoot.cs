namespace Trelm.UI;

/// <summary>
/// An image that gives its own render queue to all particle effects on and below its object, so that they are drawn between the same
/// widgets as the image.
/// </summary>
public sealed class UIFxRoot : UIImage
{
    static readonly List<Renderer> renderers = [];

    /// <summary>The render queue of the image, which the panel assigns.</summary>
    public int renderQueue = 3000;

    /// <summary>Passes the render queue that the panel has assigned to this image on to the materials of the effects.</summary>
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
