namespace Trelm.Benchmarks;

/// <summary>
/// Measures a long text in several writing systems: its whole layout, only its line breaks, and the search for its glyphs. The words and
/// glyphs of the text are already cached.
/// </summary>
public class TextLayoutBenchmarks
{
    /// <summary>A sentence with Latin letters, Chinese characters and Arabic letters.</summary>
    const string Sentence =
        "Attack 12:30 \u8fdb\u653b\u654c\u65b9\u57ce\u5e02 "
        + "\u0647\u062c\u0648\u0645 \u0639\u0644\u0649 \u0627\u0644\u0645\u062f\u064a\u0646\u0629 45 now. ";

    readonly TextLayout layout = new();
    readonly string text = string.Concat(Enumerable.Repeat(Sentence, 25))[..1000];
    Font font = null!;

    [GlobalSetup]
    public void Setup()
    {
        font = SampleFonts.Load();
        LayOutAgain();
    }

    [Benchmark]
    public float LayOutAgain()
    {
        layout.Read(font, text);
        layout.Arrange(24f, 500f);
        layout.Place(500f);
        return layout.Size.Y;
    }

    [Benchmark]
    public float WrapAgain()
    {
        layout.Arrange(24f, 500f);
        return layout.Size.Y;
    }

    [Benchmark]
    public int FindGlyphs()
    {
        var found = 0;
        foreach (ref readonly var glyph in layout.Glyphs)
            if (!GlyphAtlas.Shared.Find(glyph.Id, 24).IsEmpty) found++;
        return found;
    }
}
