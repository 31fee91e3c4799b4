using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests a long list with cells of different lengths, in a view that is 400 units high.</summary>
public class KivuDynamicScrollVaryTests : DrawingTest
{
    readonly KivuDynamicScrollVary list;

    /// <summary>Indices of the items whose cells were filled, in order.</summary>
    readonly List<int> filled = [];

    /// <summary>Creates an empty list. Its first cell will begin at the top of the view.</summary>
    public KivuDynamicScrollVaryTests()
    {
        var view = new GameObject("view").Add<ScrollArea>();
        view.panel.clipping = Clipping.SoftClip;
        view.panel.softEdge = Vector2.Zero;
        // The region is given by its centre, width and height. So its upper edge is at -200 + 400 / 2 = 0.
        view.panel.ownRegion = new(0f, -200f, 300f, 400f);
        var cell = new GameObject("cell");
        cell.Add<Widget>(widget => widget.pivot = PivotPoint.Top);
        list = new GameObject("list").Add<KivuDynamicScrollVary>(list =>
        {
            list.m_scroll = view;
            list.m_perfab = cell;
            // The list keeps one more cell than the cells in view.
            list.m_ExtraCnt = 1;
        });
    }

    /// <summary>Fills the list with cells of these lengths.</summary>
    void Open(params float[] lengths) => list.InitDynamicScroll(lengths, (_, index) => filled.Add(index), force2Top: true);

    void ScrollTo(float y)
    {
        list.m_scroll!.MoveTo(new(0f, y, 0f));
        GameLoop.Step();
    }

    [Fact]
    public void Each_cell_begins_where_the_one_before_ends()
    {
        Open(100f, 50f, 200f, 300f, 100f, 100f);
        var cells = Enumerable.Range(0, 5).Select(index => list.GetObjByIndex(index)!);
        Assert.Equal([0f, -100f, -150f, -350f, -650f], cells.Select(static cell => cell.Transform.LocalPosition.Y));
        Assert.Equal([0, 1, 2, 3, 4], filled);

        // The view shows the part from 160 to 560, in which the items 2 and 3 lie. One extra cell follows.
        ScrollTo(160f);
        Assert.Equal((2, 4), (list.StartIndex, list.EndIndex));

        // No cell is filled again while the same items are in view.
        filled.Clear();
        ScrollTo(170f);
        Assert.Empty(filled);

        // A view beyond the end gets the first cells: the items 0 to 3, which begin within the first 400 units, and one extra cell. This
        // happens when a new list is shorter than the old one, shortly before the view jumps to the beginning.
        ScrollTo(2000f);
        Assert.Equal((0, 4), (list.StartIndex, list.EndIndex));

        // A new list scrolls to its beginning.
        ScrollTo(200f);
        Open(500f, 500f);
        GameLoop.Step(1f);
        Assert.Equal(0f, list.m_scroll!.Transform.LocalPosition.Y);
    }

    [Fact]
    public void List_that_is_scrolled_beyond_its_end_comes_back()
    {
        // The list can scroll by the length of all cells minus the length of the view.
        const float end = 50 * 100f - 400f;
        Open([.. Enumerable.Repeat(100f, 50)]);
        ScrollTo(end + 100f);
        list.m_scroll!.CorrectOvershoot(instant: true);
        Assert.Equal(end, list.m_scroll.Transform.LocalPosition.Y, 0.5f);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Entrance_effect_shows_one_cell_after_another_or_all_when_it_is_stopped(bool isStopped)
    {
        var effect = list.Object.Add<KivuDynamicScrollInitEffectOneByOne>(effect => effect.mFadeInIntervals = 0.1f);
        list.m_initEffectBase = effect;
        Open(100f, 100f, 100f);
        // All cells are invisible at first. The first one appears in the next frame, and the others follow at intervals of 0.1 seconds.
        Assert.Equal((0f, 0f, false), Look());
        GameLoop.Step(0.05f);
        Assert.Equal((1f, 0f, false), Look());
        if (isStopped) effect.Enabled = false;
        else for (var i = 0; i < 5; i++) GameLoop.Step(0.05f);
        Assert.Equal((1f, 1f, true), Look());

        // Returns the alpha of the first two cells, and whether the list can be scrolled, which is only possible after the effect.
        (float, float, bool) Look() => (AlphaOf(0), AlphaOf(1), list.m_scroll!.Enabled);
        float AlphaOf(int index) => list.GetObjByIndex(index)!.Get<Widget>()!.alpha;
    }
}
