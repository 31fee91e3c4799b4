using Trelm.UI;

namespace Trelm.Tools;

/// <summary>Logs every part that the parser finds in a rich text.</summary>
public sealed class RichSyntaxParserTest : RichSyntaxParser
{
    public override void OnParseBegin() => Log.Info("RichText Parse Begin");
    public override void OnSyntax(RichSyntaxData syntaxData) => Log.Info(syntaxData.ToString() ?? "");
    public override void OnText(string text) => Log.Info(text);
    public override void OnParseEnd() => Log.Info("RichText Parse End");
}
