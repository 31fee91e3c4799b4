namespace Trelm.Engine;

/// <summary>
/// One line of a text. Start and End are the range of its characters, without the line break. Left is its distance from the left side of
/// the box.
/// </summary>
public record struct TextLine(int Start, int End, float Left, float Width, bool RightToLeft, bool EndsParagraph)
{
    /// <summary>The range of the line's parts in <see cref="TextLayout"/>. The end is behind the last part.</summary>
    internal int FirstPart, PartsEnd;
}
