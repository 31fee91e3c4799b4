namespace Trelm.UI;

/// <summary>An animated picture within the text. Its frames are all pictures of the atlas whose names begin with the given name.</summary>
/// <param name="imageCount">Number of frames according to the markup. Not used for playing, because the names determine the frames.</param>
public sealed class KivuRichElementAnimationImage(RichSyntaxData tag, Action? clickHandler, uint imageCount, float animFPS)
    : KivuRichElementImage(tag, clickHandler)
{
    public uint GetImageCount() => imageCount;
    public float GetAnimFPS() => animFPS;
    public override RichElementProxy CreateElementProxy() => new KivuRichElementAnimationImageProxy();
}
