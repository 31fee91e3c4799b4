namespace Trelm.UI;

/// <summary>Base class of proxies for custom objects.</summary>
public abstract class RichElementCustomProxy : RichElementProxy;
