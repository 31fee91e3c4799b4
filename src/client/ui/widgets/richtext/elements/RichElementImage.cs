namespace Trelm.UI;

/// <summary>A picture within the text.</summary>
public abstract class RichElementImage(RichSyntaxData tag, Action? clickHandler) : RichElement
{
    readonly string m_image = tag.GetParam("name") ?? "", m_color = tag.GetParam("color") ?? "";

    /// <summary>"picture", "atlas.picture" or "folder.atlas.picture".</summary>
    public string GetImage() => m_image;

    /// <summary>Empty keeps the template's.</summary>
    public string GetColor() => m_color;

    public Action? GetClickHandler() => clickHandler;

    public override RichElementType GetElementType() => RichElementType.Image;
    public override string ToString() => $"[RichElementImage]Name : {m_image}";
}
