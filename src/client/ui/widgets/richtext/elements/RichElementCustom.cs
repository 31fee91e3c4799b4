namespace Trelm.UI;

/// <summary>Any object within the text.</summary>
public abstract class RichElementCustom(GameObject? gameObject) : RichElement
{
    /// <summary>The object to show. The text contains a copy of this object.</summary>
    public GameObject? GetGameObject() => gameObject;

    public override RichElementType GetElementType() => RichElementType.Custom;
    public override string ToString() => $"[RichElementCustom]GameObject : {(gameObject == null ? "None" : gameObject.Name)}";
}
