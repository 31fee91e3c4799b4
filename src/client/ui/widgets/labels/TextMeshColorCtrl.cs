namespace Trelm.UI;

/// <summary>Carries a colour that clips animate to the text in space on its object.</summary>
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
