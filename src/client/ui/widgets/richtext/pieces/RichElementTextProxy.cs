namespace Trelm.UI;

/// <summary>
/// Base of proxies for texts. A text is shown by several objects: one for each word, or for each part of a word that is divided between
/// lines.
/// </summary>
public abstract class RichElementTextProxy : RichElementProxy
{
    public abstract GameObject? Create(string text, string style, RichElementText element, Action? clickHandler);
    public abstract void SetText(GameObject? piece, RichElementText element, string text);

    public override GameObject? Create(RichElement element) =>
        element is RichElementText text ? Create(text.GetText(), text.GetStyle(), text, text.GetClickHandler()) : null;
}
