namespace Trelm.UI;

/// <summary>Creates and removes the objects of animated pictures.</summary>
public sealed class KivuRichElementAnimationImageProxy : KivuRichElementImageProxy
{
    public override GameObject? Create(RichElement element)
    {
        if (element is not KivuRichElementAnimationImage image || base.Create(image) is not { } piece) return null;
        KivuRichTextUtil.CreateAnimationImage(piece, image.GetImage(), image.GetImageCount(), image.GetAnimFPS());
        return piece;
    }

    public override void Destroy(RichElement element, GameObject? piece)
    {
        if (piece == null) return;
        KivuRichTextUtil.DestroyAnimationImage(piece);
        base.Destroy(element, piece);
    }
}
