namespace Trelm.UI;

/// <summary>A run of text in one style.</summary>
public abstract class RichElementText(string text, RichSyntaxData style, Action? clickHandler) : RichElement
{
    readonly string m_style = style.GetParam("value") ?? "";
    readonly string m_color = style.GetParam("color") ?? "";
    readonly string m_isBold = style.GetParam("bold") ?? "";
    readonly int m_size = style.HasParam("fontSize") ? style.GetParamInt("fontSize", 0) : -1;

    public string GetText() => text;

    /// <summary>Name of the template from which the labels of this text are made.</summary>
    public string GetStyle() => m_style;

    /// <summary>Font size of the text, or -1 for that of the template.</summary>
    public int GetFontSize() => m_size;

    /// <summary>Colour of the text as RRGGBB or RRGGBBAA, or empty for the colour of the template.</summary>
    public string GetColor() => m_color;

    /// <summary>
    /// The markup's parameter for bold text, as it was written. The text is bold only if this is "true". Empty if the parameter is missing.
    /// </summary>
    public string GetIsBold() => m_isBold;
    public Action? GetClickHandler() => clickHandler;

    public override RichElementType GetElementType() => RichElementType.Text;
    public override string ToString() => $"[RichElementText]Text : {text} Style : {m_style}";
}
