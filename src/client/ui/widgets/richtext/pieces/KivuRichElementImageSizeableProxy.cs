namespace Trelm.UI;

/// <summary>Creates the objects of pictures whose size is given in the markup.</summary>
public sealed class KivuRichElementImageSizeableProxy : KivuRichElementImageProxy
{
    public override GameObject? Create(RichElement element) =>
        element is KivuRichElementImageSizeable image ? Resize(base.Create(image), image.GetSize()) : null;
}
