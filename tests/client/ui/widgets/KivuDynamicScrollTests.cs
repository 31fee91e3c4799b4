using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests a long list of 1000 items in three columns. Four rows of 100 units are in view.</summary>
public class KivuDynamicScrollTests : DrawingTest
{
    readonly KivuDynamicScroll list;

    /// <summary>Indices of the items whose cells were filled, in order.</summary>
    readonly List<int> filled = [];

    /// <summary>Creates the list and shows its first items. The cells are 100 units wide and high.</summary>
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
        // Four rows with three columns are in view. The columns are 100 units wide, and the second row begins with item 3.
        Assert.Equal(Enumerable.Range(0, 4 * 3), filled);
        Assert.Equal([-100f, 0f, 100f], Enumerable.Range(0, 3).Select(index => list.GetObjByIndex(index)!.Transform.LocalPosition.X));
        Assert.Equal(-100f, list.GetObjByIndex(3)!.Transform.LocalPosition.Y);
        var first = list.GetObjByIndex(0)!;
        Assert.Same(list.m_scroll, first.Get<ScrollHandle>()!.scrollArea);

        // The list ignores movements of less than 0.1 units. It always moves at once, so the speed has no effect.
        filled.Clear();
        list.Move2Pos(new(0f, 0.05f, 0f), speed: 0f);
        GameLoop.Step();
        Assert.Empty(filled);

        // Scroll by 50 rows. The cells are reused for the items that are in view now.
        list.Move2Pos(new(0f, 50f * 100f, 0f), speed: 0f);
        GameLoop.Step();
        Assert.Equal((50 * 3, 54 * 3 - 1), (list.StartIndex, list.EndIndex));
        Assert.Equal(4 * 3, list.m_scroll!.Transform.ChildCount);
        Assert.InRange(list.GetIndex(first), list.StartIndex, list.EndIndex);
        Assert.Null(list.GetObjByIndex(0));

        // Fill the list again with an entrance effect, which makes all cells invisible at first.
        list.m_initEffectBase = list.Object.Add<KivuDynamicScrollInitEffectOneByOne>(static effect => effect.mFadeInIntervals = 1f);
        list.InitDynamicScroll(1000, fillItemAction: null, force2Top: true);
        Assert.Equal((0, 0f), (list.StartIndex, list.GetObjByIndex(0)!.Get<Widget>()!.alpha));
    }

    [Fact]
    public void List_that_was_changed_while_it_was_hidden_is_filled_when_it_is_shown()
    {
        Show(false);
        list.InitDynamicScroll(5, (_, index) => filled.Add(index), force2Top: true);
        Show(true);
        Assert.Equal(Enumerable.Range(0, 5), filled);

        // The view also becomes twice as high, so eight rows with three columns are in view.
        Show(false);
        list.InitDynamicScroll(1000, (_, index) => filled.Add(index), force2Top: true);
        list.m_scroll!.panel.ownRegion = new(0f, 0f, 300f, 800f);
        Show(true);
        Assert.Equal(Enumerable.Range(0, 8 * 3), filled);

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
        list.InitDynamicScroll(0, fillItemAction: null, force2Top: true);
        Assert.Equal(-1, list.GetIndex(cell));
        Assert.False(cell.ActiveSelf);
    }

    [Fact]
    public void List_that_is_dragged_beyond_its_end_comes_back()
    {
        // The list can scroll by the height of all rows minus the height of the view. The last of the 334 rows has only one item.
        const float end = 334 * 100f - 400f;
        var view = list.m_scroll!;
        view.panel.softEdge = Vector2.Zero;
        // The first row begins at the top of the view.
        list.m_offset = new(0f, 400f / 2f - 100f / 2f);
        list.InitDynamicScroll(1000, fillItemAction: null, force2Top: true);
        list.Move2Pos(new(0f, end, 0f), speed: 0f);
        GameLoop.Step();

        // Beyond the end, the list follows only a part of the finger's movement.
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
        // Filling item 4 fails, but item 11 still gets its place. With three items in a row, item 11 is in the fourth row.
        Assert.Equal(-3 * 100f, list.GetObjByIndex(11)!.Transform.LocalPosition.Y);
        Assert.Contains("a script error", Assert.Single(Errors));
        Errors.Clear();

        static void Fill(GameObject cell, int index)
        {
            if (index == 4) throw new InvalidOperationException("a script error");
        }
    }
}
