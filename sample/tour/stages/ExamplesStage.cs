using Trelm.Foundation;
using Trelm.Tools;
using Trelm.UI;

namespace Trelm.Sample.Tour;

/// <summary>
/// Runs three small examples: sprites with an animated shader, a parsed rich text, and a label with the result of the last memory test.
/// </summary>
sealed class ExamplesStage : Component
{
    const float SecondsPerSweep = 3f;

    public List<UITest> sprites = [];
    public RichText? text;
    public string markup = "";
    public Playground? playground;
    public UILabel? memory;

    protected override void OnStarted() => new RichSyntaxParserTest().Parse(markup, text, 30, "FFFFFF");

    protected override void OnFrame()
    {
        foreach (var sprite in sprites) sprite.range = Clock.GameTime % SecondsPerSweep / SecondsPerSweep;
        memory!.text = $"Last test: {DebugUtil.GetReadableMemStr(playground!.allocated)}";
    }
}
