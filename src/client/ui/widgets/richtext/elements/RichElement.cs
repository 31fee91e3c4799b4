namespace Trelm.UI;

/// <summary>One element of a rich text as described by the markup, such as a run of text, a picture or a line break.</summary>
[Exposed]
public abstract class RichElement
{
    [NotExposed] public abstract RichElementType GetElementType();

    /// <summary>
    /// Creates the proxy that makes the objects for this class of elements. Called only for the first element of a class, because all
    /// elements of a class share one proxy.
    /// </summary>
    [NotExposed] public abstract RichElementProxy CreateElementProxy();
}
