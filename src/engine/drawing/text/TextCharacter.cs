namespace Trelm.Engine;

/// <summary>The horizontal space that a character takes on its line.</summary>
public record struct TextCharacter(int Index, int Line, float Left, float Right, bool RightToLeft);
