namespace Trelm.UI;

/// <summary>One part of a rich text, as its markup describes it.</summary>
[Exposed]
public abstract class RichElement
{
    [NotExposed] public abstract RichElementType GetElementType();

    /// <summary>One proxy serves all elements of a class.</summary>
    [NotExposed] public abstract RichElementProxy CreateElementProxy();
}
