namespace Trelm.UI;

/// <summary>A button as large as its picture.</summary>
public class KivuRichElementButton(RichSyntaxData syntaxData, Action? clickHandler) : RichElementButton(syntaxData, clickHandler)
{
    public override RichElementProxy CreateElementProxy() => new KivuRichElementButtonProxy();
}
