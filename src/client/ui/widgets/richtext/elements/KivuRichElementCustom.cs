namespace Trelm.UI;

/// <summary>Any object within the text. The area that its widgets cover is its size in the line.</summary>
public sealed class KivuRichElementCustom(GameObject? gameObject) : RichElementCustom(gameObject)
{
    public override RichElementProxy CreateElementProxy() => new KivuRichElementCustomProxy();
}
