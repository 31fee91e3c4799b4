namespace Trelm.UI;

/// <summary>A picture within the text, in its original size.</summary>
public class KivuRichElementImage(RichSyntaxData tag, Action? clickHandler) : RichElementImage(tag, clickHandler)
{
    public override RichElementProxy CreateElementProxy() => new KivuRichElementImageProxy();
}
