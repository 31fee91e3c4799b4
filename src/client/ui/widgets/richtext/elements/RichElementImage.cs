namespace Trelm.UI;

/// <summary>A picture within the text.</summary>
public abstract class RichElementImage(RichSyntaxData tag, Action? clickHandler) : RichElement
{
    readonly string m_image = tag.GetParam("name") ?? "", m_color = tag.GetParam("color") ?? "";

    /// <summary>
    /// Name of the picture, written as "atlas.picture" or "folder.atlas.picture". A name without an atlas shows the template's picture.
    /// </summary>
    public string GetImage() => m_image;

    /// <summary>Colour of the picture as RRGGBB or RRGGBBAA, or empty for the colour of the template.</summary>
    public string GetColor() => m_color;

    public Action? GetClickHandler() => clickHandler;

    public override RichElementType GetElementType() => RichElementType.Image;
    public override string ToString() => $"[RichElementImage]Name : {m_image}";
}
