namespace Trelm.UI;

/// <summary>Copies the custom objects of rich texts, and removes the copies.</summary>
public sealed class KivuRichElementCustomProxy : RichElementCustomProxy
{
    public override GameObject? Create(RichElement element) =>
        element is RichElementCustom custom ? Objects?.CreateCustom(custom.GetGameObject()) : null;
    public override void Destroy(RichElement element, GameObject? piece) => Objects?.DestroyCustom(piece);

    public override Vector2 GetSize(GameObject? piece)
    {
        if (piece == null) return default;
        var size = WidgetBounds.Relative(piece.Transform, piece.Transform).Size;
        return new(size.X, size.Y);
    }
}
