namespace Trelm.UI;

/// <summary>A text made of labels.</summary>
public class KivuRichElementText(string text, RichSyntaxData style, Action? clickHandler) : RichElementText(text, style, clickHandler)
{
    public override RichElementProxy CreateElementProxy() => new KivuRichElementTextProxy();
}
