using Trelm.UI;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures lists of 10,000 rows, of which only the visible dozen exist as objects: rows of equal height, rows of varying height, and a
/// grid.
/// </summary>
public class LongLists
{
    const int Rows = 10_000;

    static readonly string[] texts = [.. Enumerable.Range(0, 100).Select(i => $"Commander {i}")];
    static readonly Action<GameObject, int> fill = static (cell, index) => cell.Get<UILabel>()!.text = texts[index % texts.Length];

    ScrollArea view = null!;
    float at;
    int direction = 1;

    [Params("equal", "vary", "grid")] public string Kind = "";

    [GlobalSetup]
    public void Open()
    {
        DrawingScene.Open();
        Scenes.Clear();
        view = new GameObject("view").Add<ScrollArea>();
        view.panel.clipping = Clipping.SoftClip;
        view.panel.ownRegion = new(0f, 0f, 900f, 1200f);
        var cell = new GameObject("cell");
        cell.Add<UILabel>(label => (label.font, label.fontSize, label.width, label.height) = (SampleFonts.Load(), 32, 880, 100));
        var list = new GameObject("list");
        list.Transform.SetParent(view.Transform, keepWorld: false);
        if (Kind == "equal")
        {
            var scroll = list.Add<KivuDynamicScroll>(scroll =>
            {
                scroll.m_scroll = view;
                scroll.m_perfab = cell;
                scroll.m_cellSize = new(880f, 100f);
                scroll.m_offset = new(0f, 550f);
            });
            scroll.InitDynamicScroll(Rows, fill, true);
        }
        else if (Kind == "vary")
        {
            var scroll = list.Add<KivuDynamicScrollVary>(scroll =>
            {
                scroll.m_scroll = view;
                scroll.m_perfab = cell;
                scroll.m_offset = new(0f, 550f);
            });
            scroll.InitDynamicScroll([.. Enumerable.Repeat(100f, Rows)], fill, true);
        }
        else
        {
            var grid = list.Add<KivuDynamicGridView>(grid =>
            {
                grid.m_perfab = cell;
                grid.m_cellSize = new(880, 100);
            });
            grid.InitDynamicGridView(Rows, fill);
        }
        for (var i = 0; i < 100; i++) OneMoreRow();
    }

    [GlobalCleanup] public void Leave() => DrawingScene.Leave();

    [Benchmark(Baseline = true)] public void Still() => GameLoop.Step();

    [Benchmark]
    public void WithinARow()
    {
        at = MathF.Floor(at / 100f) * 100f + 20f + (at + 7f) % 50f;
        Step();
    }

    [Benchmark]
    public void OneMoreRow()
    {
        if (at is < 200f or > 900_000f) direction = at < 200f ? 1 : -1;
        at += 100f * direction;
        Step();
    }

    void Step()
    {
        view.MoveTo(new(0f, at, 0f));
        GameLoop.Step();
    }
}
