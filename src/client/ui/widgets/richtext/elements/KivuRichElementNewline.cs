namespace Trelm.UI;

/// <summary>A line break within the text.</summary>
public sealed class KivuRichElementNewline : RichElementNewline;
