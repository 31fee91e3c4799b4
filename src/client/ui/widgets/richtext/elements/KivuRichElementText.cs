namespace Trelm.UI;

/// <summary>A run of text in one style that is shown by labels.</summary>
public class KivuRichElementText(string text, RichSyntaxData style, Action? clickHandler) : RichElementText(text, style, clickHandler)
{
    public override RichElementProxy CreateElementProxy() => new KivuRichElementTextProxy();
}
