namespace Trelm.UI;

/// <summary>The end of a line.</summary>
public abstract class RichElementNewline : RichElement
{
    public override RichElementType GetElementType() => RichElementType.Newline;
    public override RichElementProxy CreateElementProxy() => new RichElementNewlineProxy();
    public override string ToString() => "[RichElementNewline]";
}
