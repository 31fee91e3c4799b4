namespace Trelm.UI;

/// <summary>Base class of the proxies that create, measure and remove the pictures of rich texts.</summary>
public abstract class RichElementImageProxy : RichElementProxy;
