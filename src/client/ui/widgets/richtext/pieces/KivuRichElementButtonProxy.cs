namespace Trelm.UI;

/// <summary>Creates and removes the objects of buttons. They are image widgets with a label as title.</summary>
public class KivuRichElementButtonProxy : RichElementButtonProxy
{
    public override GameObject? Create(RichElement element) =>
        element is RichElementButton button ? Objects?.CreateButton(button, button.GetClickHandler()) : null;

    public override void Destroy(RichElement element, GameObject? piece) => Objects?.DestroyButton(piece);
    public override Vector2 GetSize(GameObject? piece) => KivuRichElementImageProxy.SizeOfImage(piece);
}
