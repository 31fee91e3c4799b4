namespace Trelm.UI;

/// <summary>A run of underlined text.</summary>
public sealed class KivuRichElementTextUnderline(string text, RichSyntaxData style, Action? clickHandler)
    : KivuRichElementText(text, style, clickHandler)
{
    public override RichElementProxy CreateElementProxy() => new KivuRichElementTextUnderlineProxy();
}
