namespace Trelm.UI;

/// <summary>The proxy for line breaks, which have no object.</summary>
public sealed class RichElementNewlineProxy : RichElementProxy
{
    public override GameObject? Create(RichElement element) => null;
    public override void Destroy(RichElement element, GameObject? piece) { }
    public override Vector2 GetSize(GameObject? piece) => default;
}
