namespace Trelm.UI;

/// <summary>Serves texts, which a line may cut into several objects.</summary>
public abstract class RichElementTextProxy : RichElementProxy
{
    public abstract GameObject? Create(string text, string style, RichElementText element, Action? clickHandler);
    public abstract void SetText(GameObject? piece, RichElementText element, string text);

    public override GameObject? Create(RichElement element) =>
        element is RichElementText text ? Create(text.GetText(), text.GetStyle(), text, text.GetClickHandler()) : null;
}
