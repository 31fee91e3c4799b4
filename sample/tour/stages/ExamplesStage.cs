using Trelm.Foundation;
using Trelm.Tools;
using Trelm.UI;

namespace Trelm.Sample.Tour;

/// <summary>
/// Runs three small examples: sprites with an animated shader, a parsed rich text, and a label that shows how much memory new objects need.
/// </summary>
sealed class ExamplesStage : Component
{
    /// <summary>Seconds in which the value that animates the sprites' shader goes from 0 to 1. Then it starts again.</summary>
    const float SecondsPerSweep = 3f;

    /// <summary>The sprites with the animated shader.</summary>
    public List<UITest> sprites = [];

    /// <summary>The rich text, and the markup that it shows.</summary>
    public RichText? text;
    public string markup = "";

    /// <summary>Measures how much memory new objects need.</summary>
    public Playground? playground;

    /// <summary>The label that shows how much memory the last test of the <see cref="playground"/> has allocated.</summary>
    public UILabel? memory;

    protected override void OnStarted() => new RichSyntaxParserTest().Parse(markup, text, 30, "FFFFFF");

    protected override void OnFrame()
    {
        foreach (var sprite in sprites) sprite.range = Clock.GameTime % SecondsPerSweep / SecondsPerSweep;
        memory!.text = $"Last test: {DebugUtil.GetReadableMemStr(playground!.allocated)}";
    }
}
