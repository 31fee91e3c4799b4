namespace Trelm.UI;

/// <summary>A flip-book of all pictures whose names begin alike.</summary>
/// <param name="imageCount">Carried along only: the names tell how many there are.</param>
public sealed class KivuRichElementAnimationImage(RichSyntaxData tag, Action? clickHandler, uint imageCount, float animFPS) : KivuRichElementImage(tag, clickHandler)
{
    public uint GetImageCount() => imageCount;
    public float GetAnimFPS() => animFPS;
    public override RichElementProxy CreateElementProxy() => new KivuRichElementAnimationImageProxy();
}
