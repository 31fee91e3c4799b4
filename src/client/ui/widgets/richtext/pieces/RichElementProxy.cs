namespace Trelm.UI;

/// <summary>
/// Creates, measures and removes the objects for one class of rich text elements. A proxy has no state of its own, so all texts share it.
/// </summary>
public abstract class RichElementProxy
{
    /// <summary>Creates the object that shows an element, or returns null if that is not possible.</summary>
    public abstract GameObject? Create(RichElement element);
    public abstract void Destroy(RichElement element, GameObject? piece);
    public abstract Vector2 GetSize(GameObject? piece);

    protected static IGameObjectManager? Objects => RichTextManager.GetGameObjectManager();
}
