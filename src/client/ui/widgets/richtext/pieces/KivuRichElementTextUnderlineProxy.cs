namespace Trelm.UI;

/// <summary>Creates, changes and removes the labels of underlined texts.</summary>
public sealed class KivuRichElementTextUnderlineProxy : KivuRichElementTextProxy;
