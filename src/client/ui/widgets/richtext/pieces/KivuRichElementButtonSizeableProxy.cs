namespace Trelm.UI;

/// <summary>Serves buttons of a given size.</summary>
public sealed class KivuRichElementButtonSizeableProxy : KivuRichElementButtonProxy
{
    public override GameObject? Create(RichElement element) =>
        element is KivuRichElementButtonSizeable button ? KivuRichElementImageProxy.Resize(base.Create(button), button.GetSize()) : null;
}
