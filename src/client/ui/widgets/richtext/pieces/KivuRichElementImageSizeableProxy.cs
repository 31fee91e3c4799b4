namespace Trelm.UI;

/// <summary>Serves pictures of a given size.</summary>
public sealed class KivuRichElementImageSizeableProxy : KivuRichElementImageProxy
{
    public override GameObject? Create(RichElement element) =>
        element is KivuRichElementImageSizeable image ? Resize(base.Create(image), image.GetSize()) : null;
}
