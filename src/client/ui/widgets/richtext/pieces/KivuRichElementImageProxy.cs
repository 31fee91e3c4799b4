namespace Trelm.UI;

/// <summary>Creates and removes the image widgets of pictures.</summary>
public class KivuRichElementImageProxy : RichElementImageProxy
{
    public override GameObject? Create(RichElement element) =>
        element is RichElementImage image ? Objects?.CreateImage(image.GetImage(), image, image.GetClickHandler()) : null;

    public override void Destroy(RichElement element, GameObject? piece) => Objects?.DestroyImage(piece);
    public override Vector2 GetSize(GameObject? piece) => SizeOfImage(piece);

    /// <summary>Returns the size of a piece that has an image widget, which is true of pictures and buttons.</summary>
    internal static Vector2 SizeOfImage(GameObject? piece)
    {
        if (piece?.Get<UIImage>() is { } image) return new(image.width, image.height);
        Log.Warning("[KivuRichElementImageProxy]Error to get size of Kivu UIImage component");
        return default;
    }

    /// <summary>Sets the size of a piece that has an image widget, and returns the piece.</summary>
    internal static GameObject? Resize(GameObject? piece, Vector2 size)
    {
        piece?.Get<UIImage>()?.SetSize((int)size.X, (int)size.Y);
        return piece;
    }
}
