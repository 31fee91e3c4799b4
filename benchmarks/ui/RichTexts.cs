using Trelm.Content;
using Trelm.UI;

namespace Trelm.Benchmarks;

/// <summary>Measures the layout of a rich text with 28 pieces, and a list of 10,000 such texts. Limit for the layout: 0.08 ms.</summary>
public class RichTexts
{
    const string Kivu = "assets/trelm/hotfixresources/prefabs/richtext/kivu/";
    const int Rows = 10_000;
    const float RowHeight = 100f;

    static readonly string[] messages =
    [
        "The <style|color=F2CF7AFF>northern ridge</style> is quiet. Scouts have seen columns on the river road: hold the bridges.",
        "Bring <style|color=F2CF7AFF>1,200 supplies</style> to the harbour before noon, and leave a guard at the southern gate.",
    ];

    static readonly float[] heights = [.. Enumerable.Repeat(RowHeight, Rows)];
    static readonly Action<GameObject, int> fill = static (cell, index) =>
        cell.Get<RichText>()!.SetText(messages[index % 2], 32, "FFFFFFFF");

    RichText text = null!;
    ScrollArea view = null!;
    KivuDynamicScrollVary list = null!;

    /// <summary>How far the list is scrolled.</summary>
    float scrollPosition;
    int turn;

    /// <summary>Makes a single text, and a list of texts in a scroll area.</summary>
    [GlobalSetup]
    public void Open()
    {
        DrawingScene.Open();
        Scenes.Clear();
        LoaderConfig.CurrentLoadMode = LoaderMode.ResourcesLoader;
        var template = GameObject.Template("text");
        template.Add<UILabel>(label => (label.font, label.overflow) = (SampleFonts.Load(), LabelOverflow.ResizeFreely));
        ResourcesMgr.Instance.AddAsset(Kivu + "text/default.prefab", template);
        text = MakeText("text", 700).Get<RichText>()!;

        view = new GameObject("view").Add<ScrollArea>();
        view.panel.clipping = Clipping.SoftClip;
        view.panel.ownRegion = new(0f, 0f, 900f, 1200f);
        var rows = new GameObject("list");
        rows.Transform.SetParent(view.Transform, keepWorld: false);
        list = rows.Add<KivuDynamicScrollVary>(list =>
        {
            list.m_scroll = view;
            list.m_perfab = MakeText("cell", 880);
            list.m_offset = new(0f, 550f);
        });
        Open_a_list();
        for (var i = 0; i < 100; i++) One_more_row();
    }

    [GlobalCleanup]
    public void Leave()
    {
        ResourcesMgr.Forget();
        DrawingScene.Leave();
    }

    [Benchmark(Baseline = true)] public void Still() => GameLoop.Step();

    [Benchmark] public void Lay_out() => text.SetText(messages[turn++ % 2], 32, "FFFFFFFF");

    [Benchmark]
    public void One_more_row()
    {
        scrollPosition = (scrollPosition + RowHeight) % (RowHeight * (Rows - 20));
        view.MoveTo(new(0f, scrollPosition, 0f));
        GameLoop.Step();
    }

    [Benchmark] public void Open_a_list() => list.InitDynamicScroll([.. heights], fill, true);

    /// <summary>Makes an object that shows a rich text.</summary>
    static GameObject MakeText(string name, int width)
    {
        var made = new GameObject(name);
        new GameObject("pieces").Transform.SetParent(made.Transform);
        made.Add<Widget>().SetSize(width, 100);
        made.Add<RichText>(rich => rich.m_pivotTransform = made.Transform.Child(0));
        return made;
    }
}
