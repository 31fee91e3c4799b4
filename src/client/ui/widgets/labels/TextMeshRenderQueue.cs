namespace Trelm.UI;

/// <summary>Says when the text in space on its object is drawn, and with it all texts of its font.</summary>
public sealed class TextMeshRenderQueue : Component
{
    public int renderQueue = 3000;

    protected override void OnStarted()
    {
        if (Get<TextMesh>() is { Font: { } font } && font.IsAlive()) font.Material.RenderQueue = renderQueue;
    }
}
