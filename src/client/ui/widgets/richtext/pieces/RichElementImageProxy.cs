namespace Trelm.UI;

/// <summary>Base of proxies for pictures.</summary>
public abstract class RichElementImageProxy : RichElementProxy;
