namespace Trelm.UI;

/// <summary>Copies a colour, which animation clips change, to the text mesh of its object in every frame.</summary>
public sealed class TextMeshColorCtrl : Component
{
    public Color colorCtrl = Color.White;

    TextMesh? text;

    protected override void OnCreated() => text = Get<TextMesh>();

    protected override void OnLateFrame()
    {
        if (text.IsAlive()) text.Color = colorCtrl;
    }
}
