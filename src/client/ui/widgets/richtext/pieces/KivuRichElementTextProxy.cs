namespace Trelm.UI;

/// <summary>Creates, changes and removes the labels (<see cref="UILabel"/>) that show the text elements of a rich text.</summary>
public class KivuRichElementTextProxy : RichElementTextProxy
{
    public override GameObject? Create(string text, string style, RichElementText element, Action? clickHandler) =>
        Objects?.CreateText(text, style, element, clickHandler);

    public override void SetText(GameObject? piece, RichElementText element, string text)
    {
        if (piece?.Get<UILabel>() is { } label) label.text = AddFormatting(element, text);
    }

    public override void Destroy(RichElement element, GameObject? piece) =>
        Objects?.DestroyText(((RichElementText)element).GetStyle(), piece);

    public override Vector2 GetSize(GameObject? piece)
    {
        if (piece?.Get<UILabel>() is { } label) return new(label.width, label.height);
        Log.Warning("[KivuRichElementTextProxy]Error to get size of Kivu UILabel component");
        return default;
    }

    /// <summary>Adds the formatting codes with which a label shows bold or underlined text, if the element asks for them.</summary>
    internal static string AddFormatting(RichElementText element, string text)
    {
        if (element.GetIsBold() == "true") text = $"[b]{text}[/b]";
        return element is KivuRichElementTextUnderline ? $"[u]{text}[/u]" : text;
    }
}
