using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

public class LongListTests : DrawingTest
{
    [Fact]
    public void Equal_cells_that_have_become_few_stay_in_view()
    {
        var list = Add<KivuDynamicScroll>(static list => list.m_cellSize = new(100f, 100f));
        StaysInView(list, count => list.InitDynamicScroll(count, null, force2Top: false));
    }

    [Fact]
    public void Cells_of_any_length_that_have_become_few_stay_in_view()
    {
        var list = Add<KivuDynamicScrollVary>();
        StaysInView(list, count => list.InitDynamicScroll([.. Enumerable.Repeat(100f, count)], null, force2Top: false));
    }

    [Fact]
    public void A_grid_that_has_become_short_stays_in_view()
    {
        var list = Add<KivuDynamicGridView>(static list => list.m_cellSize = new(100, 100));
        StaysInView(list, count => list.InitDynamicGridView(count, null));
    }

    [Fact]
    public void Lists_that_lie_show_their_columns_in_view()
    {
        var equal = Add<KivuDynamicScroll>(static list => Lay(list).m_cellSize = new(100f, 100f));
        equal.InitDynamicScroll(100, null, force2Top: true);
        ShowsFrom(equal, 20, new(1000f, 50f, 0f));
        var grid = Add<KivuDynamicGridView>(static list => Lay(list).m_cellSize = new(100, 100));
        grid.InitDynamicGridView(100, null);
        ShowsFrom(grid, 20, new(1000f, 50f, 0f));
        var vary = Add<KivuDynamicScrollVary>(static list => Lay(list));
        vary.InitDynamicScroll([.. Enumerable.Repeat(100f, 50)], null, force2Top: true);
        ShowsFrom(vary, 10, new(1000f, 0f, 0f));

        // two rows in a view of three columns
        static T Lay<T>(T list) where T : LongList
        {
            (list.m_scroll!.movement, list.m_scroll.panel.ownRegion) = (ScrollArea.Movement.Horizontal, new(150f, 0f, 300f, 200f));
            return list;
        }

        static void ShowsFrom(LongList list, int first, Vector3 place)
        {
            list.m_scroll!.MoveTo(new(-1050f, 0f, 0f));
            GameLoop.Step();
            Assert.Equal((first, place), (list.StartIndex, list.GetObjByIndex(first)!.Transform.LocalPosition));
        }
    }

    /// <param name="fill">Gives the list so many rows of 100, of which four are in view.</param>
    static void StaysInView(LongList list, Action<int> fill)
    {
        var view = list.m_scroll!;
        fill(100);
        view.MoveTo(new(0f, 9600f, 0f));
        GameLoop.Step();

        fill(0);
        fill(98);
        Assert.Equal(9600f, At());
        Pass(0.1f);
        fill(97);
        Pass(2f);
        Assert.Equal(9300f, At());
        // it was on its way back from beyond the old end
        view.StartSpring(new(0f, 9600f, 0f), 13f);
        fill(10);
        GameLoop.Step(0.1f);
        Assert.Equal((600f, 9), (At(), list.EndIndex));
        Assert.NotNull(list.GetObjByIndex(6));
        fill(2);
        Assert.Equal((0f, 0, 1), (At(), list.StartIndex, list.EndIndex));
        // all that is left fits and can't be pulled: it must not keep a part out of view
        fill(100);
        view.MoveTo(new(0f, 250f, 0f));
        fill(3);
        Assert.Equal(0f, At());
        // but a last row that ends in the soft edge can
        fill(4);
        Assert.False(view.canMove);
        view.panel.softEdge = new(0f, 20f);
        Assert.True(view.canMove);
        view.panel.softEdge = Vector2.Zero;

        // one that fits, sent elsewhere by a script, comes back whole
        fill(3);
        view.MoveTo(new(0f, 200f, 0f));
        GameLoop.Step();
        view.Scroll(1f);
        Assert.Equal(0f, At());

        // a quick wheel leads from far before the end to far behind it
        fill(100);
        view.MoveTo(new(0f, 9000f, 0f));
        GameLoop.Step();
        view.Scroll(-9f);
        Assert.Equal(9600f, At());

        // nor is there a gap below the last row when the view grows
        fill(100);
        view.MoveTo(new(0f, 9600f, 0f));
        GameLoop.Step();
        view.panel.SetRect(0f, -300f, 100f, 600f);
        GameLoop.Step();
        Assert.Equal(9400f, At());

        // what a finger pulls too far stays with it while rows change, but not once its screen was hidden
        view.Press(true);
        view.Drag(new(0f, 50f));
        fill(100);
        GameLoop.Step();
        Assert.Equal(9450f, At());
        view.Object.SetActive(false);
        view.Object.SetActive(true);
        Pass(2f);
        Assert.Equal(9400f, At());

        // one that was filled and sent somewhere while hidden is there when it shows
        fill(2);
        view.Object.SetActive(false);
        fill(100);
        view.MoveTo(new(0f, 5000f, 0f));
        view.Object.SetActive(true);
        GameLoop.Step();
        Assert.Equal(5000f, At());

        // nor does it lose its place when a finger leaves it while it is empty
        view.Press(true);
        view.Drag(new(0f, 50f));
        fill(0);
        Pass(2f);
        view.Press(false);
        Pass(0.1f);
        fill(100);
        Pass(2f);
        Assert.Equal(5050f, At());

        static void Pass(float seconds)
        {
            for (; seconds > 0f; seconds -= 0.05f) GameLoop.Step(0.05f);
        }

        float At() => view.Transform.LocalPosition.Y;
    }

    static T Add<T>(Action<T>? set = null) where T : LongList, new()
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
            set?.Invoke(list);
        });
    }
}
