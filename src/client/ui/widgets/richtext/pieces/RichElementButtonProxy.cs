namespace Trelm.UI;

/// <summary>Base of proxies for buttons.</summary>
public abstract class RichElementButtonProxy : RichElementProxy;
