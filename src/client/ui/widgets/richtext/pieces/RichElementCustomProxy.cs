namespace Trelm.UI;

/// <summary>
/// Base class of the proxies that create, measure and remove custom objects. A custom object is any object that is neither a text nor an
/// image or button, and that the game puts into a rich text.
/// </summary>
public abstract class RichElementCustomProxy : RichElementProxy;
