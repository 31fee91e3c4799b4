using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>
/// Tests what all kinds of long lists have in common: their scroll position when their content, size or visibility changes.
/// </summary>
public class LongListTests : DrawingTest
{
    [Fact]
    public void List_of_equal_cells_keeps_its_content_in_view()
    {
        var list = Add<KivuDynamicScroll>(static list => list.m_cellSize = new(100f, 100f));
        CheckScrollPosition(list, count => list.InitDynamicScroll(count, fillItemAction: null, force2Top: false));
    }

    [Fact]
    public void List_of_different_cells_keeps_its_content_in_view()
    {
        var list = Add<KivuDynamicScrollVary>();
        CheckScrollPosition(list, count =>
            list.InitDynamicScroll([.. Enumerable.Repeat(100f, count)], fillItemAction: null, force2Top: false));
    }

    [Fact]
    public void Grid_keeps_its_content_in_view()
    {
        var list = Add<KivuDynamicGridView>(static list => list.m_cellSize = new(100, 100));
        CheckScrollPosition(list, count => list.InitDynamicGridView(count, fillItemAction: null));
    }

    [Fact]
    public void Horizontal_lists_show_the_columns_in_view()
    {
        var equal = Add<KivuDynamicScroll>(static list => MakeHorizontal(list).m_cellSize = new(100f, 100f));
        equal.InitDynamicScroll(100, fillItemAction: null, force2Top: true);
        // Each column has two items, so the eleventh column begins with item 20. The first column is at x = 0, and the next ones follow at
        // distances of 100. The view has two rows of 100 units, so the centre of the upper one lies 50 units above the middle.
        AssertFirstInView(equal, 20, new(10f * 100f, 50f, 0f));

        var grid = Add<KivuDynamicGridView>(static list => MakeHorizontal(list).m_cellSize = new(100, 100));
        grid.InitDynamicGridView(100, fillItemAction: null);
        AssertFirstInView(grid, 20, new(10f * 100f, 50f, 0f));

        // This list has only one row.
        var vary = Add<KivuDynamicScrollVary>(static list => MakeHorizontal(list));
        vary.InitDynamicScroll([.. Enumerable.Repeat(100f, 50)], fillItemAction: null, force2Top: true);
        AssertFirstInView(vary, 10, new(10f * 100f, 0f, 0f));

        // The view shows two rows and three columns.
        static T MakeHorizontal<T>(T list) where T : LongList
        {
            var view = list.m_scroll!;
            view.movement = ScrollArea.Movement.Horizontal;
            view.panel.ownRegion = new(150f, 0f, 300f, 200f);
            return list;
        }

        // Scrolls by ten and a half columns, and checks the first item in view and its position.
        static void AssertFirstInView(LongList list, int first, Vector3 place)
        {
            list.m_scroll!.MoveTo(new(-1050f, 0f, 0f));
            GameLoop.Step();
            Assert.Equal((first, place), (list.StartIndex, list.GetObjByIndex(first)!.Transform.LocalPosition));
        }
    }

    /// <summary>Changes a list in many ways, and checks its scroll position each time. Four rows are in view.</summary>
    /// <param name="fill">Fills the list with a number of rows that are 100 units high.</param>
    static void CheckScrollPosition(LongList list, Action<int> fill)
    {
        var view = list.m_scroll!;
        fill(100);
        view.MoveTo(new(0f, EndOf(100), 0f));
        GameLoop.Step();

        // At first, an emptied and refilled list keeps its scroll position. Then the last row moves back to the end of the view.
        fill(0);
        fill(98);
        Assert.Equal(EndOf(100), ScrolledBy());
        Pass(0.1f);
        fill(97);
        Pass(2f);
        Assert.Equal(EndOf(97), ScrolledBy());

        // The list becomes shorter while it still moves back from beyond its old end.
        view.StartSpring(new(0f, EndOf(100), 0f), strength: 13f);
        fill(10);
        GameLoop.Step(0.1f);
        Assert.Equal((EndOf(10), 9), (ScrolledBy(), list.EndIndex));
        Assert.NotNull(list.GetObjByIndex(6));
        fill(2);
        Assert.Equal((0f, 0, 1), (ScrolledBy(), list.StartIndex, list.EndIndex));

        // Three rows fit into the view. The player cannot scroll them then, so they all have to be in view.
        fill(100);
        view.MoveTo(new(0f, 250f, 0f));
        fill(3);
        Assert.Equal(0f, ScrolledBy());

        // Four rows fit exactly. With a soft edge, the last one is partly transparent, so the list can be scrolled.
        fill(4);
        Assert.False(view.canMove);
        view.panel.softEdge = new(0f, 20f);
        Assert.True(view.canMove);
        view.panel.softEdge = Vector2.Zero;

        // Rows that fit into the view come back when a script has moved them out of it.
        fill(3);
        view.MoveTo(new(0f, 200f, 0f));
        GameLoop.Step();
        view.Scroll(1f);
        Assert.Equal(0f, ScrolledBy());

        // A fast turn of the mouse wheel, by nine notches of 220 units, passes the end of the list within one frame.
        fill(100);
        view.MoveTo(new(0f, 9000f, 0f));
        GameLoop.Step();
        view.Scroll(-9f);
        Assert.Equal(EndOf(100), ScrolledBy());

        // When the view becomes larger, there is no gap below the last row. The view is 200 units higher from here on.
        fill(100);
        view.MoveTo(new(0f, EndOf(100), 0f));
        GameLoop.Step();
        view.panel.SetRect(0f, -300f, 100f, 600f);
        GameLoop.Step();
        var endInHigherView = EndOf(100) - 200f;
        Assert.Equal(endInHigherView, ScrolledBy());

        // While a finger holds the list beyond its end, the list stays there even if it is filled again. Hiding the list ends the drag, so
        // the list moves back to its end after it is shown again.
        view.Press(true);
        view.Drag(new(0f, 50f));
        fill(100);
        GameLoop.Step();
        Assert.Equal(endInHigherView + 50f, ScrolledBy());
        view.Object.SetActive(false);
        view.Object.SetActive(true);
        Pass(2f);
        Assert.Equal(endInHigherView, ScrolledBy());

        // A list that was filled and scrolled while it was hidden is at the new position when it is shown.
        fill(2);
        view.Object.SetActive(false);
        fill(100);
        view.MoveTo(new(0f, 5000f, 0f));
        view.Object.SetActive(true);
        GameLoop.Step();
        Assert.Equal(5000f, ScrolledBy());

        // A list keeps its scroll position when it is empty for a moment, even if a finger leaves it in this time.
        view.Press(true);
        view.Drag(new(0f, 50f));
        fill(0);
        Pass(2f);
        view.Press(false);
        Pass(0.1f);
        fill(100);
        Pass(2f);
        Assert.Equal(5000f + 50f, ScrolledBy());

        // Returns how far a list with this many rows can be scrolled: by the height of all rows minus the 400 units of the view.
        static float EndOf(int rowCount) => rowCount * 100f - 400f;

        static void Pass(float seconds)
        {
            for (; seconds > 0f; seconds -= 0.05f) GameLoop.Step(0.05f);
        }

        float ScrolledBy() => view.Transform.LocalPosition.Y;
    }

    /// <summary>Adds a list in a view of 100 × 400 units.</summary>
    static T Add<T>(Action<T>? setUp = null) where T : LongList, new()
    {
        var view = new GameObject("view").Add<ScrollArea>();
        view.panel.clipping = Clipping.SoftClip;
        view.panel.softEdge = Vector2.Zero;
        view.panel.ownRegion = new(0f, -200f, 100f, 400f);
        var cell = new GameObject("cell");
        cell.Add<Widget>(static widget => widget.pivot = PivotPoint.Top);
        var host = new GameObject("list");
        host.Transform.SetParent(view.Transform, keepWorld: false);
        return host.Add<T>(list =>
        {
            (list.m_scroll, list.m_perfab) = (view, cell);
            setUp?.Invoke(list);
        });
    }
}
