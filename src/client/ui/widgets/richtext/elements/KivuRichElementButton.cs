namespace Trelm.UI;

/// <summary>A button in the size of its picture.</summary>
public class KivuRichElementButton(RichSyntaxData syntaxData, Action? clickHandler) : RichElementButton(syntaxData, clickHandler)
{
    public override RichElementProxy CreateElementProxy() => new KivuRichElementButtonProxy();
}
