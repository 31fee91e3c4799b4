namespace Trelm.UI;

/// <summary>Serves buttons made of image widgets with a label.</summary>
public class KivuRichElementButtonProxy : RichElementButtonProxy
{
    public override GameObject? Create(RichElement element) =>
        element is RichElementButton button ? Objects?.CreateButton(button, button.GetClickHandler()) : null;

    public override void Destroy(RichElement element, GameObject? piece) => Objects?.DestroyButton(piece);
    public override Vector2 GetSize(GameObject? piece) => KivuRichElementImageProxy.SizeOfImage(piece);
}
