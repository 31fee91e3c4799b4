namespace Trelm.UI;

/// <summary>A run of text in one style.</summary>
public abstract class RichElementText(string text, RichSyntaxData style, Action? clickHandler) : RichElement
{
    readonly string m_style = style.GetParam("value") ?? "", m_color = style.GetParam("color") ?? "", m_isBold = style.GetParam("bold") ?? "";
    readonly int m_size = style.HasParam("fontSize") ? style.GetParamInt("fontSize", 0) : -1;

    public string GetText() => text;

    /// <summary>Names the template of its labels.</summary>
    public string GetStyle() => m_style;

    /// <summary>-1 keeps the template's.</summary>
    public int GetFontSize() => m_size;

    /// <summary>Empty keeps the template's.</summary>
    public string GetColor() => m_color;

    public string GetIsBold() => m_isBold;
    public Action? GetClickHandler() => clickHandler;

    public override RichElementType GetElementType() => RichElementType.Text;
    public override string ToString() => $"[RichElementText]Text : {text} Style : {m_style}";
}
