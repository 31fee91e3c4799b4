namespace Trelm.UI;

/// <summary>Serves underlined texts.</summary>
public sealed class KivuRichElementTextUnderlineProxy : KivuRichElementTextProxy;
