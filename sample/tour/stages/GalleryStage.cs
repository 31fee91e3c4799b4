using Trelm.UI;

namespace Trelm.Sample.Tour;

/// <summary>Shows the chosen page of the widget gallery, with as many neighbouring pages beside it as fit into the window.</summary>
sealed class GalleryStage : Component
{
    /// <summary>Width of a page in UI units.</summary>
    const float PageWidth = 1032f;

    /// <summary>The buttons that choose a page, in the order of the pages.</summary>
    public List<ToggleButton> tabs = [];
    public List<Widget> pages = [];

    /// <summary>The area for the pages, between the title and the tabs.</summary>
    public Widget? area;

    /// <summary>Widgets that are shown as if the mouse were over them.</summary>
    public List<GameObject> hovered = [];

    /// <summary>Widgets that are shown as if they were pressed.</summary>
    public List<GameObject> pressed = [];

    /// <summary>Switches that change how all texts are written.</summary>
    public ToggleButton? arabic, vowelMarks, easternDigits;

    /// <summary>A long list, with a place, a name and a power in each row.</summary>
    public KivuDynamicScroll? ranking;

    /// <summary>Number of rows in the ranking.</summary>
    public int rankingLength;

    /// <summary>The names in the ranking. They repeat after the last one.</summary>
    public List<string> rankingNames = [];

    /// <summary>A grid with numbered pictures. The number of its cells is <see cref="rankingLength"/>.</summary>
    public KivuDynamicGridView? grid;

    /// <summary>The pictures in the grid. They repeat after the last one.</summary>
    public List<string> gridIcons = [];

    /// <summary>The chosen tab and the size of the area for which the pages are arranged now.</summary>
    (int Tab, int Width, int Height) arranged;

    /// <summary>Fills the ranking and the grid, and makes every bar of the gallery show its value as a percentage beside it.</summary>
    protected override void OnStarted()
    {
        // The grid has as many cells as the ranking has rows.
        ranking!.InitDynamicScroll(rankingLength, ShowRank, force2Top: true);
        grid!.InitDynamicGridView(rankingLength, ShowCell);
        var bars = new List<ValueBar>();
        Object.GetAllBelow(bars);
        foreach (var bar in bars)
        {
            bar.onChange.Add(ShowPercentage);
            ShowPercentage();

            void ShowPercentage() => bar.Transform.Find("Figure")!.Get<UILabel>()!.text = $"{bar.value * 100f:0}%";
        }
    }

    protected override void OnDestroyed() => UILabel.IsArabic = UILabel.UseTashkeel = UILabel.UseHinduNumber = false;

    protected override void OnLateFrame()
    {
        ArrangePages();
        UILabel.IsArabic = arabic!.value;
        UILabel.UseTashkeel = vowelMarks!.value;
        UILabel.UseHinduNumber = easternDigits!.value;
    }

    /// <summary>Shows the chosen page and its neighbours side by side, when the tab or the size of the window has changed.</summary>
    void ArrangePages()
    {
        var wanted = (tabs.FindIndex(static tab => tab.value), area!.width, area.height);
        if (wanted == arranged) return;
        arranged = wanted;

        var visibleCount = Math.Clamp((int)(area.width / PageWidth), 1, pages.Count);
        var first = Math.Clamp(arranged.Tab - visibleCount / 2, 0, pages.Count - visibleCount);
        for (var i = 0; i < pages.Count; i++)
        {
            var column = i - first;
            pages[i].Object.SetActive(column >= 0 && column < visibleCount);
            pages[i].height = area.height;
            pages[i].Transform.LocalPosition = new((column - (visibleCount - 1) * 0.5f) * PageWidth, 0f, 0f);
        }
        // These widgets always look as if the mouse was over them or pressed them. Activating their page has reset them.
        foreach (var target in hovered) MethodCalls.Notify(target, "OnHover", true);
        foreach (var target in pressed) MethodCalls.Notify(target, "OnPress", true);
    }

    /// <summary>Fills a row of the ranking.</summary>
    void ShowRank(GameObject row, int index)
    {
        Write("Place", $"{index + 1}");
        Write("Name", rankingNames[index % rankingNames.Count]);
        // The power grows by the same amount from each place to the one above it.
        Write("Power", $"{(rankingLength - index) * 1379L:N0}");

        void Write(string label, string text) => row.Transform.Find(label)!.Get<UILabel>()!.text = text;
    }

    /// <summary>Fills a cell of the grid.</summary>
    void ShowCell(GameObject cell, int index)
    {
        cell.Transform.Find("Icon")!.Get<UIImage>()!.spriteName = gridIcons[index % gridIcons.Count];
        cell.Transform.Find("Number")!.Get<UILabel>()!.text = $"{index + 1}";
    }
}
