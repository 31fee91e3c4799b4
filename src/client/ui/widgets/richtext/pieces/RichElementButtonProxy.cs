namespace Trelm.UI;

/// <summary>Base class of proxies for buttons.</summary>
public abstract class RichElementButtonProxy : RichElementProxy;
