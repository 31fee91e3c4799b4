namespace Trelm.UI;

/// <summary>Serves buttons.</summary>
public abstract class RichElementButtonProxy : RichElementProxy;
