namespace Trelm.UI;

/// <inheritdoc/>
public sealed class KivuRichElementNewline : RichElementNewline;
