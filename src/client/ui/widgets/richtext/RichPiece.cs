namespace Trelm.UI;

/// <summary>A label, picture or other object that shows a part of a rich text within one line.</summary>
/// <param name="Text">The range of this piece in the text of all pieces.</param>
record struct RichPiece(RichElement Element, GameObject Object, int Line, Vector2 Size, Range Text)
{
    /// <summary>X position of the left edge within the rich text.</summary>
    public float Left;
}
