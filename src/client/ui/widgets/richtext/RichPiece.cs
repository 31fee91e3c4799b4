namespace Trelm.UI;

/// <summary>An object in a line of a rich text.</summary>
/// <param name="Reading">As <see cref="ReadingOrder.Of"/> tells it.</param>
record struct RichPiece(RichElement Element, GameObject Object, int Line, Vector2 Size, int Reading)
{
    public float Left;
}
