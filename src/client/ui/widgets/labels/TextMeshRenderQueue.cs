namespace Trelm.UI;

/// <summary>
/// Sets the render queue, and with it the drawing order, of the text mesh on its object. All text meshes with the same font share a
/// material, so their queue changes, too.
/// </summary>
public sealed class TextMeshRenderQueue : Component
{
    public int renderQueue = 3000;

    protected override void OnStarted()
    {
        if (Get<TextMesh>() is { Font: { } font } && font.IsAlive()) font.Material.RenderQueue = renderQueue;
    }
}
