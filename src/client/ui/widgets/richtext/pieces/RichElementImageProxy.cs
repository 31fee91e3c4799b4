namespace Trelm.UI;

/// <summary>Base class of proxies for pictures.</summary>
public abstract class RichElementImageProxy : RichElementProxy;
