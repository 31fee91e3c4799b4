namespace Trelm.UI;

/// <summary>Base class of the proxies that create, measure and remove the buttons of rich texts.</summary>
public abstract class RichElementButtonProxy : RichElementProxy;
