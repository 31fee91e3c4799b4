namespace Trelm.UI;

/// <summary>A button whose size is given in the markup.</summary>
public sealed class KivuRichElementButtonSizeable(RichSyntaxData syntaxData, Action? clickHandler)
    : KivuRichElementButton(syntaxData, clickHandler)
{
    Vector2 m_size = syntaxData.GetParamVector2("size");

    public Vector2 GetSize() => m_size;
    public void SetSize(Vector2 size) => m_size = size;
    public override RichElementProxy CreateElementProxy() => new KivuRichElementButtonSizeableProxy();
}
