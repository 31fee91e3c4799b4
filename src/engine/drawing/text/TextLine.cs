namespace Trelm.Engine;

/// <summary>One line of a laid-out text: the characters on it, without the break that ends it, and its place from the box's left side.</summary>
public record struct TextLine(int Start, int End, float Left, float Width, bool RightToLeft, bool EndsParagraph)
{
    internal int FirstPart, LastPart;
}
