namespace Trelm.UI;

/// <summary>An object in a line of a rich text.</summary>
/// <param name="Text">Where it stands in all that is read.</param>
record struct RichPiece(RichElement Element, GameObject Object, int Line, Vector2 Size, Range Text)
{
    public float Left;
}
