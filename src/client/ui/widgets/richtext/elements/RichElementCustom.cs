namespace Trelm.UI;

/// <summary>Any object within the text.</summary>
public abstract class RichElementCustom(GameObject? gameObject) : RichElement
{
    /// <summary>Each place in a text gets a copy of it.</summary>
    public GameObject? GetGameObject() => gameObject;

    public override RichElementType GetElementType() => RichElementType.Custom;
    public override string ToString() => $"[RichElementCustom]GameObject : {(gameObject == null ? "None" : gameObject.Name)}";
}
