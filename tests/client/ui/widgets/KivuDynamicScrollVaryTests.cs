using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

public class KivuDynamicScrollVaryTests : DrawingTest
{
    readonly KivuDynamicScrollVary list;
    readonly List<int> filled = [];

    public KivuDynamicScrollVaryTests()
    {
        var view = new GameObject("view").Add<ScrollArea>();
        view.panel.clipping = Clipping.SoftClip;
        view.panel.softEdge = Vector2.Zero;
        view.panel.ownRegion = new(0f, -200f, 300f, 400f);
        var cell = new GameObject("cell");
        cell.Add<Widget>(widget => widget.pivot = PivotPoint.Top);
        list = new GameObject("list").Add<KivuDynamicScrollVary>(list => (list.m_scroll, list.m_perfab, list.m_ExtraCnt) = (view, cell, 1));
    }

    void Open(params float[] lengths) => list.InitDynamicScroll(lengths, (_, index) => filled.Add(index), force2Top: true);

    void ScrollTo(float y)
    {
        filled.Clear();
        list.m_scroll!.MoveTo(new(0f, y, 0f));
        GameLoop.Step();
    }

    [Fact]
    public void Each_cell_begins_where_the_one_before_ends()
    {
        Open(100f, 50f, 200f, 300f, 100f, 100f);
        Assert.Equal([0f, -100f, -150f, -350f, -650f], Enumerable.Range(0, 5).Select(index => list.GetObjByIndex(index)!.Transform.LocalPosition.Y));
        Assert.Equal([0, 1, 2, 3, 4], filled);

        ScrollTo(160f);
        Assert.Equal((2, 4), (list.StartIndex, list.EndIndex));
        // within the same rows nothing is filled again
        ScrollTo(170f);
        Assert.Empty(filled);
        ScrollTo(2000f);
        Assert.Equal((0, 4), (list.StartIndex, list.EndIndex));
        ScrollTo(200f);
        Open(500f, 500f);
        GameLoop.Step(1f);
        Assert.Equal(0f, list.m_scroll!.Transform.LocalPosition.Y);
    }

    [Fact]
    public void Pulled_past_its_end_it_comes_back()
    {
        Open([.. Enumerable.Repeat(100f, 50)]);
        ScrollTo(4700f);
        list.m_scroll!.BringBack(instant: true);
        Assert.Equal(4600f, list.m_scroll.Transform.LocalPosition.Y, 0.5f);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]      // broken off in the middle
    public void Cells_come_in_one_after_another_while_nobody_scrolls(bool broken)
    {
        var effect = list.Object.Add<KivuDynamicScrollInitEffectOneByOne>(effect => effect.mFadeInIntervals = 0.1f);
        list.m_initEffectBase = effect;
        Open(100f, 100f, 100f);
        Assert.Equal((0f, 0f, false), Look());
        GameLoop.Step(0.05f);
        Assert.Equal((1f, 0f, false), Look());
        if (broken) effect.Enabled = false;
        else for (var i = 0; i < 5; i++) GameLoop.Step(0.05f);
        Assert.Equal((1f, 1f, true), Look());

        (float, float, bool) Look() => (AlphaOf(0), AlphaOf(1), list.m_scroll!.Enabled);
        float AlphaOf(int index) => list.GetObjByIndex(index)!.Get<Widget>()!.alpha;
    }
}
