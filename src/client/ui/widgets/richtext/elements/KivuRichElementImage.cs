namespace Trelm.UI;

/// <summary>A picture as large as its atlas has it.</summary>
public class KivuRichElementImage(RichSyntaxData tag, Action? clickHandler) : RichElementImage(tag, clickHandler)
{
    public override RichElementProxy CreateElementProxy() => new KivuRichElementImageProxy();
}
