namespace Trelm.UI;

/// <summary>An object that takes the room of its widgets.</summary>
public sealed class KivuRichElementCustom(GameObject? gameObject) : RichElementCustom(gameObject)
{
    public override RichElementProxy CreateElementProxy() => new KivuRichElementCustomProxy();
}
