using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>
/// Tests a long grid with three columns, which lies below a title of 100 units in the same scroll area. The cells are 100 units wide and
/// high, and the view 400 units high.
/// </summary>
public class KivuDynamicGridViewTests : DrawingTest
{
    /// <summary>Number of cells in a row.</summary>
    const int Columns = 3;

    readonly ScrollArea view;
    readonly KivuDynamicGridView grid;

    public KivuDynamicGridViewTests()
    {
        view = new GameObject("view").Add<ScrollArea>();
        view.panel.clipping = Clipping.SoftClip;
        view.panel.softEdge = Vector2.Zero;
        // The region is 300 units wide and 400 high, and its top is at 0.
        view.panel.ownRegion = new(0f, -200f, 300f, 400f);
        var cell = new GameObject("cell");
        cell.Add<Widget>();
        grid = AddGrid("grid", cell);
        grid.Transform.SetParent(view.Transform, keepWorld: false);
        // The title takes the first 100 units. The grid begins below it, with the centre of its first row at -150.
        var title = new GameObject("title").Add<Widget>();
        title.Transform.SetParent(view.Transform, keepWorld: false);
        title.Transform.LocalPosition = new(0f, -50f, 0f);
        grid.Transform.LocalPosition = new(0f, -150f, 0f);
        grid.Enabled = true;
    }

    [Fact]
    public void Only_items_in_view_have_a_cell_even_after_the_view_has_grown()
    {
        // The template of the cells is hidden.
        Assert.False(grid.m_perfab!.ActiveSelf);

        grid.InitDynamicGridView(10000, fillItemAction: null);
        // All rows whose centre is in view have cells, and one more row after them. The view is 400 units high. A title takes the first 100
        // units, and three rows the others. So there are cells for the rows 0 to 3.
        Assert.Equal((0, 4 * Columns - 1), (grid.StartIndex, grid.EndIndex));
        // Item 5 is the third one in the second row. The cells are 100 units wide and high, and the middle one of the first row is at 0.
        Assert.Equal(new(100f, -100f, 0f), grid.GetObjByIndex(5)!.Transform.LocalPosition);

        // The centre of the first row is 150 units below the top of the view, so this moves the centre of row 50 to the top. The centre of
        // row 54 is then exactly at the bottom, which does not count as in view. So this row is the additional one.
        view.MoveTo(new(0f, 150f + 50f * 100f, 0f));
        GameLoop.Step();
        Assert.Equal((50 * Columns, 55 * Columns - 1), (grid.StartIndex, grid.EndIndex));

        // The view grows by 100 units at both ends, so row 49 gets cells as well.
        view.panel.height = 600f;
        GameLoop.Step();
        Assert.Equal(49 * Columns, grid.StartIndex);
    }

    [Fact]
    public void Content_of_the_scroll_area_includes_the_title_above_the_grid()
    {
        grid.InitDynamicGridView(300, fillItemAction: null);
        // The title and 100 rows are 100 units high each.
        Assert.Equal((0f, -(100f + 100f * 100f)), (view.bounds.Max.Y, view.bounds.Min.Y));
    }

    [Fact]
    public void Grid_whose_cells_have_no_size_shows_nothing()
    {
        grid.InitDynamicGridView(300, fillItemAction: null);
        grid.m_cellSize = default;
        grid.InitDynamicGridView(300, fillItemAction: null);
        Assert.Null(grid.GetObjByIndex(0));
    }

    [Fact]
    public void Widget_that_is_added_below_the_grid_can_be_scrolled_to()
    {
        grid.InitDynamicGridView(10 * Columns, fillItemAction: null);
        var footer = new GameObject("footer").Add<Widget>();
        footer.Transform.SetParent(view.Transform, keepWorld: false);
        // The title and the ten rows are 100 units high each, so they end at -1100. The footer lies below, and is 100 units high, too.
        footer.Transform.LocalPosition = new(0f, -1250f, 0f);
        // When the player scrolls, the grid measures all content again.
        view.Scroll(notches: -1f);
        GameLoop.Step();
        Assert.Equal(-1250f - 50f, view.bounds.Min.Y);
    }

    [Fact]
    public void Second_grid_can_be_scrolled_to_when_the_first_one_has_become_shorter()
    {
        var next = AddGrid("next", grid.m_perfab!);
        next.Transform.SetParent(view.Transform, keepWorld: false);
        // The title and the ten rows of the first grid end at -1100. The position of the second grid is the centre of its first row, 50
        // units below.
        next.Transform.LocalPosition = new(0f, -1100f - 50f, 0f);
        next.Enabled = true;
        grid.InitDynamicGridView(10 * Columns, fillItemAction: null);
        next.InitDynamicGridView(10 * Columns, fillItemAction: null);
        grid.InitDynamicGridView(1 * Columns, fillItemAction: null);

        // The content reaches from the top of the title to the end of the second grid. This grid has not moved, so it still begins at
        // -1100, and has ten rows of 100 units.
        Assert.Equal((0f, -1100f - 10f * 100f), (view.bounds.Max.Y, view.bounds.Min.Y));

        // Scroll to the end, where the last item is.
        view.Scroll(notches: -9f);
        GameLoop.Step();
        Assert.Equal(10 * Columns - 1, next.EndIndex);
    }

    /// <summary>Adds a disabled grid with cells of 100 × 100 units.</summary>
    static KivuDynamicGridView AddGrid(string name, GameObject cell) => new GameObject(name).Add<KivuDynamicGridView>(grid =>
    {
        grid.m_perfab = cell;
        grid.m_cellSize = new(100, 100);
        grid.Enabled = false;
    });
}
