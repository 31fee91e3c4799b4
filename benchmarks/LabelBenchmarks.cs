using Trelm.UI;

namespace Trelm.Benchmarks;

/// <summary>Measures the labels of a panel, up to the filled vertex buffers, while their texts change and while nothing changes.</summary>
public class LabelBenchmarks
{
    /// <summary>A sentence with Latin letters, Chinese characters and Arabic letters.</summary>
    const string Sentence =
        "Attack 12:30 \u8fdb\u653b\u654c\u65b9\u57ce\u5e02 "
        + "\u0647\u062c\u0648\u0645 \u0639\u0644\u0649 \u0627\u0644\u0645\u062f\u064a\u0646\u0629 45 now. ";

    /// <summary>Labels with short texts.</summary>
    readonly List<UILabel> labels = [];
    readonly string[] texts = [.. Enumerable.Range(0, 50).Select(i => $"Lv.{i} \u53f8\u4ee4\u90e8 {i * 125:N0} / 20,000")];

    /// <summary>A label with 1,000 characters in several lines.</summary>
    UILabel article = null!;
    int round;

    /// <summary>Makes a panel with 100 short labels and one long text.</summary>
    [GlobalSetup]
    public void Setup()
    {
        DrawingScene.Open();
        Scenes.Clear();
        var font = SampleFonts.Load();
        var panel = new GameObject("panel").Add<WidgetPanel>();
        for (var i = 0; i < 100; i++) labels.Add(Add(LabelOverflow.ResizeFreely));
        article = Add(LabelOverflow.ResizeHeight);
        article.width = 600;
        article.text = string.Concat(Enumerable.Repeat(Sentence, 25))[..1000];
        foreach (var text in texts) font.PreloadGlyphs(text, 24);
        GameLoop.Step();

        // Adds an empty label to the panel.
        UILabel Add(LabelOverflow overflow)
        {
            var label = new GameObject("label").Add<UILabel>();
            label.Transform.SetParent(panel.Transform, keepWorld: false);
            label.font = font;
            label.overflow = overflow;
            return label;
        }
    }

    [GlobalCleanup]
    public void Cleanup() => DrawingScene.Leave();

    [Benchmark(Baseline = true)]
    public void StillFrame() => GameLoop.Step();

    [Benchmark]
    public void HundredNewTexts()
    {
        round++;
        for (var i = 0; i < labels.Count; i++) labels[i].text = texts[(i + round) % texts.Length];
        GameLoop.Step();
    }

    /// <summary>Measures the new layout of a long text, whose width changes in each frame.</summary>
    [Benchmark]
    public void ThousandCharactersAgain()
    {
        round++;
        article.width = 600 + round % 2;
        GameLoop.Step();
    }
}
