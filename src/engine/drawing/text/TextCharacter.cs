namespace Trelm.Engine;

/// <summary>
/// The horizontal space that a character takes on its line, measured from the left side of the text's box. Index is the position of the
/// character in the text.
/// </summary>
public record struct TextCharacter(int Index, int Line, float Left, float Right, bool RightToLeft);
