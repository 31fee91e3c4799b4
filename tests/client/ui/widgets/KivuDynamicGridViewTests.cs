using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

public class KivuDynamicGridViewTests : DrawingTest
{
    readonly ScrollArea view;
    readonly KivuDynamicGridView grid;

    public KivuDynamicGridViewTests()
    {
        view = new GameObject("view").Add<ScrollArea>();
        view.panel.clipping = Clipping.SoftClip;
        view.panel.softEdge = Vector2.Zero;
        view.panel.ownRegion = new(0f, -200f, 300f, 400f);
        var cell = new GameObject("cell");
        cell.Add<Widget>();
        grid = new GameObject("grid").Add<KivuDynamicGridView>(grid => (grid.m_perfab, grid.m_cellSize, grid.Enabled) = (cell, new(100, 100), false));
        grid.Transform.SetParent(view.Transform, keepWorld: false);
        // below a title
        var title = new GameObject("title").Add<Widget>();
        title.Transform.SetParent(view.Transform, keepWorld: false);
        title.Transform.LocalPosition = new(0f, -50f, 0f);
        grid.Transform.LocalPosition = new(0f, -150f, 0f);
        grid.Enabled = true;
    }

    [Fact]
    public void Only_what_is_in_view_exists_also_after_the_view_grew()
    {
        Assert.False(grid.m_perfab!.ActiveSelf);
        grid.InitDynamicGridView(10000, null);
        Assert.Equal((0, 11), (grid.StartIndex, grid.EndIndex));
        Assert.Equal(new(100f, -100f, 0f), grid.GetObjByIndex(5)!.Transform.LocalPosition);

        view.MoveTo(new(0f, 5150f, 0f));
        GameLoop.Step();
        Assert.Equal((150, 164), (grid.StartIndex, grid.EndIndex));
        view.panel.height = 600f;
        GameLoop.Step();
        Assert.Equal(147, grid.StartIndex);
    }

    [Fact]
    public void The_title_above_it_counts_as_content()
    {
        grid.InitDynamicGridView(300, null);
        Assert.Equal((0f, -10100f), (view.bounds.Max.Y, view.bounds.Min.Y));
        grid.m_cellSize = default;
        grid.InitDynamicGridView(300, null);
        Assert.Null(grid.GetObjByIndex(0));
    }

    [Fact]
    public void What_comes_below_it_later_is_in_reach()
    {
        grid.InitDynamicGridView(30, null);
        var footer = new GameObject("footer").Add<Widget>();
        footer.Transform.SetParent(view.Transform, keepWorld: false);
        footer.Transform.LocalPosition = new(0f, -1250f, 0f);
        view.Scroll(-1f);
        GameLoop.Step();
        Assert.Equal(-1300f, view.bounds.Min.Y);
    }

    [Fact]
    public void Another_grid_below_it_stays_in_reach_when_it_becomes_short()
    {
        var next = new GameObject("next").Add<KivuDynamicGridView>(next => (next.m_perfab, next.m_cellSize, next.Enabled) = (grid.m_perfab, new(100, 100), false));
        next.Transform.SetParent(view.Transform, keepWorld: false);
        next.Transform.LocalPosition = new(0f, -1150f, 0f);
        next.Enabled = true;
        grid.InitDynamicGridView(30, null);
        next.InitDynamicGridView(30, null);
        grid.InitDynamicGridView(3, null);
        Assert.Equal((0f, -2100f), (view.bounds.Max.Y, view.bounds.Min.Y));
        view.Scroll(-9f);
        GameLoop.Step();
        Assert.Equal(29, next.EndIndex);
    }
}
