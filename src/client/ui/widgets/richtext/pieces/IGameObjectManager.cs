namespace Trelm.UI;

/// <summary>
/// Creates the objects that show the pieces of rich texts, and releases them when they are no longer needed. A method that cannot create
/// its object returns null.
/// </summary>
public interface IGameObjectManager
{
    GameObject? CreateText(string text, string style, RichElementText element, Action? clickHandler);
    void DestroyText(string style, GameObject? piece);
    GameObject? CreateImage(string imageName, RichElementImage element, Action? clickHandler);
    void DestroyImage(GameObject? piece);
    GameObject? CreateButton(RichElementButton element, Action? clickHandler);
    void DestroyButton(GameObject? piece);
    GameObject? CreateCustom(GameObject? prototype);
    void DestroyCustom(GameObject? piece);
}
