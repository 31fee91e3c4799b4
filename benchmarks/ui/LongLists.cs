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

    /// <summary>How far the list is scrolled.</summary>
    float scrollPosition;

    /// <summary>1 while the list is scrolled down, -1 while it is scrolled up.</summary>
    int direction = 1;

    [Params("equal", "vary", "grid")] public string Kind = "";

    /// <summary>Makes a list of the chosen kind in a scroll area.</summary>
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

    /// <summary>Scrolls by less than a row, so that no new row comes into view.</summary>
    [Benchmark]
    public void WithinARow()
    {
        var startOfRow = MathF.Floor(scrollPosition / 100f) * 100f;
        scrollPosition = startOfRow + 20f + (scrollPosition + 7f) % 50f;
        Step();
    }

    /// <summary>Scrolls by a whole row, so that each frame has to fill a new one.</summary>
    [Benchmark]
    public void OneMoreRow()
    {
        if (scrollPosition < 200f) direction = 1;
        else if (scrollPosition > 900_000f) direction = -1;
        scrollPosition += 100f * direction;
        Step();
    }

    /// <summary>Moves the list to the scroll position and runs one frame.</summary>
    void Step()
    {
        view.MoveTo(new(0f, scrollPosition, 0f));
        GameLoop.Step();
    }
}
