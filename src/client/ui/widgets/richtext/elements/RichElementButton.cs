namespace Trelm.UI;

/// <summary>A button within the text.</summary>
public abstract class RichElementButton(RichSyntaxData syntaxData, Action? clickHandler) : RichElement
{
    readonly string m_image = syntaxData.GetParam("img") ?? "", m_title = syntaxData.GetParam("title") ?? "";

    public RichSyntaxData GetSyntaxData() => syntaxData;

    /// <summary>Name of the button's picture, or empty for the picture of the template.</summary>
    public string GetImage() => m_image;

    public string GetTitle() => m_title;
    public Action? GetClickHandler() => clickHandler;

    public override RichElementType GetElementType() => RichElementType.Button;
    public override string ToString() => $"[RichElementButton]Title : {m_title} Image : {m_image}";
}
