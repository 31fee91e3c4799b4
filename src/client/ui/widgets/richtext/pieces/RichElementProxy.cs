namespace Trelm.UI;

/// <summary>Makes, measures and takes back the scene objects of one class of elements. It keeps nothing itself.</summary>
public abstract class RichElementProxy
{
    public abstract GameObject? Create(RichElement element);
    public abstract void Destroy(RichElement element, GameObject? piece);
    public abstract Vector2 GetSize(GameObject? piece);

    protected static IGameObjectManager? Objects => RichTextManager.GetGameObjectManager();
}
