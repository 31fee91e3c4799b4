namespace Trelm.UI;

/// <summary>Base of proxies for custom objects.</summary>
public abstract class RichElementCustomProxy : RichElementProxy;
