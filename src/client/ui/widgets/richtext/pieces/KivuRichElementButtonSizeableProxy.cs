namespace Trelm.UI;

/// <summary>Creates the objects of buttons whose size is given in the markup.</summary>
public sealed class KivuRichElementButtonSizeableProxy : KivuRichElementButtonProxy
{
    public override GameObject? Create(RichElement element) =>
        element is KivuRichElementButtonSizeable button ? KivuRichElementImageProxy.Resize(base.Create(button), button.GetSize()) : null;
}
