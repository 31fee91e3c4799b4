using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests a long list of 1000 items in three columns. Four rows of 100 units are in view.</summary>
public class KivuDynamicScrollTests : DrawingTest
{
    readonly KivuDynamicScroll list;

    /// <summary>Indices of the items whose cells were filled, in order.</summary>
    readonly List<int> filled = [];

    public KivuDynamicScrollTests()
    {
        var view = new GameObject("view").Add<ScrollArea>();
        view.panel.clipping = Clipping.SoftClip;
        view.panel.ownRegion = new(0f, 0f, 300f, 400f);
        var cell = new GameObject("cell");
        cell.Add<Widget>();
        list = new GameObject("list").Add<KivuDynamicScroll>(list =>
        {
            list.m_scroll = view;
            list.m_perfab = cell;
            list.m_cellSize = new(100f, 100f);
        });
        list.InitDynamicScroll(1000, (_, index) => filled.Add(index), force2Top: true);
    }

    [Fact]
    public void Only_items_in_view_have_a_cell_which_is_filled_when_they_appear()
    {
        // Four rows with three columns are in view.
        Assert.Equal(Enumerable.Range(0, 12), filled);
        Assert.Equal([-100f, 0f, 100f], Enumerable.Range(0, 3).Select(index => list.GetObjByIndex(index)!.Transform.LocalPosition.X));
        Assert.Equal(-100f, list.GetObjByIndex(3)!.Transform.LocalPosition.Y);
        var first = list.GetObjByIndex(0)!;
        Assert.Same(list.m_scroll, first.Get<ScrollHandle>()!.scrollArea);

        // The list ignores movements of less than 0.1 units.
        filled.Clear();
        list.Move2Pos(new(0f, 0.05f, 0f), 0f);
        GameLoop.Step();
        Assert.Empty(filled);

        list.Move2Pos(new(0f, 5000f, 0f), 0f);
        GameLoop.Step();
        Assert.Equal((150, 161), (list.StartIndex, list.EndIndex));
        Assert.Equal(12, list.m_scroll!.Transform.ChildCount);
        Assert.InRange(list.GetIndex(first), 150, 161);
        Assert.Null(list.GetObjByIndex(0));

        list.m_initEffectBase = list.Object.Add<KivuDynamicScrollInitEffectOneByOne>(static effect => effect.mFadeInIntervals = 1f);
        list.InitDynamicScroll(1000, null, force2Top: true);
        Assert.Equal((0, 0f), (list.StartIndex, list.GetObjByIndex(0)!.Get<Widget>()!.alpha));
    }

    [Fact]
    public void List_that_was_changed_while_it_was_hidden_is_filled_when_it_is_shown()
    {
        Show(false);
        list.InitDynamicScroll(5, (_, index) => filled.Add(index), force2Top: true);
        Show(true);
        Assert.Equal(Enumerable.Range(0, 5), filled);

        Show(false);
        list.InitDynamicScroll(1000, (_, index) => filled.Add(index), force2Top: true);
        list.m_scroll!.panel.ownRegion = new(0f, 0f, 300f, 800f);
        Show(true);
        Assert.Equal(Enumerable.Range(0, 24), filled);

        void Show(bool isShown)
        {
            filled.Clear();
            list.Object.SetActive(isShown);
            GameLoop.Step();
        }
    }

    [Fact]
    public void Cells_of_an_emptied_list_are_hidden()
    {
        var cell = list.GetObjByIndex(5)!;
        list.InitDynamicScroll(0, null, force2Top: true);
        Assert.Equal(-1, list.GetIndex(cell));
        Assert.False(cell.ActiveSelf);
    }

    [Fact]
    public void List_that_is_dragged_beyond_its_end_comes_back()
    {
        // The list can scroll by the height of all rows minus the height of the view.
        const float end = (1000 + 2) / 3 * 100f - 400f;
        var view = list.m_scroll!;
        view.panel.softEdge = Vector2.Zero;
        list.m_offset = new(0f, 150f);
        list.InitDynamicScroll(1000, null, force2Top: true);
        list.Move2Pos(new(0f, end, 0f), 0f);
        GameLoop.Step();
        view.Press(true);
        for (var i = 0; i < 5; i++) view.Drag(new(0f, 100f));
        GameLoop.Step();
        Assert.True(view.Transform.LocalPosition.Y > end + 100f);
        view.Press(false);
        for (var i = 0; i < 100; i++) GameLoop.Step(0.033f);
        Assert.Equal(end, view.Transform.LocalPosition.Y, 1f);
    }

    [Fact]
    public void Exception_while_filling_a_cell_does_not_affect_the_others()
    {
        list.InitDynamicScroll(1000, Fill, force2Top: true);
        Assert.Equal(-300f, list.GetObjByIndex(11)!.Transform.LocalPosition.Y);
        Assert.Contains("a script error", Assert.Single(Errors));
        Errors.Clear();

        static void Fill(GameObject cell, int index)
        {
            if (index == 4) throw new InvalidOperationException("a script error");
        }
    }
}
