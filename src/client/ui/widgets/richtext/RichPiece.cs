namespace Trelm.UI;

/// <summary>An object in a line of a rich text.</summary>
/// <param name="Reading">1 for words that read from the left, -1 for those from the right, 0 for what goes along with its neighbours.</param>
record struct RichPiece(RichElement Element, GameObject Object, int Line, Vector2 Size, int Reading)
{
    public float Left;
}
