namespace Trelm.UI;

/// <summary>
/// Base class of the proxies that create, measure and remove the labels of rich texts. A text is shown by several labels: one for each
/// word, or for each part of a word that is divided between lines.
/// </summary>
public abstract class RichElementTextProxy : RichElementProxy
{
    /// <summary>Creates the label for a part of an element's text.</summary>
    public abstract GameObject? Create(string text, string style, RichElementText element, Action? clickHandler);

    /// <summary>Changes the text of a label, in the style of its element.</summary>
    public abstract void SetText(GameObject? piece, RichElementText element, string text);

    public override GameObject? Create(RichElement element) =>
        element is RichElementText text ? Create(text.GetText(), text.GetStyle(), text, text.GetClickHandler()) : null;
}
