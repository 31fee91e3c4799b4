namespace Trelm.UI;

/// <summary>A line break within the text.</summary>
public abstract class RichElementNewline : RichElement
{
    public override RichElementType GetElementType() => RichElementType.Newline;
    public override RichElementProxy CreateElementProxy() => new RichElementNewlineProxy();
    public override string ToString() => "[RichElementNewline]";
}
