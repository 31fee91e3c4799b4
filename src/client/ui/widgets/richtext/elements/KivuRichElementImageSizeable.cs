namespace Trelm.UI;

/// <summary>A picture whose size is given in the markup.</summary>
public sealed class KivuRichElementImageSizeable(RichSyntaxData tag, Action? clickHandler, Vector2 size)
    : KivuRichElementImage(tag, clickHandler)
{
    Vector2 m_size = size;

    public Vector2 GetSize() => m_size;
    public void SetSize(Vector2 size) => m_size = size;
    public override RichElementProxy CreateElementProxy() => new KivuRichElementImageSizeableProxy();
}
