namespace Trelm.UI;

/// <summary>Serves objects of any kind.</summary>
public abstract class RichElementCustomProxy : RichElementProxy;
