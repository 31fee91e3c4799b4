using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests grids, tables and other components that place or resize widgets.</summary>
public class LayoutTests : DrawingTest
{
    /// <summary>Height of the background pictures divided by their width.</summary>
    const float PictureHeightToWidth = 2436f / 1125f;

    readonly GameObject top = new("top");

    public LayoutTests() => top.Add<WidgetPanel>();

    /// <summary>Adds a component on a new object, below the given transform or the panel.</summary>
    T Add<T>(Transform? above = null, Action<T>? setUp = null) where T : Component, new()
    {
        var target = new GameObject(typeof(T).Name);
        target.Transform.SetParent(above ?? top.Transform, keepWorld: false);
        return target.Add(setUp);
    }

    [Fact]
    public void Cells_divide_the_area_of_a_widget_and_follow_its_size()
    {
        var area = Add<Widget>(setUp: static area => area.SetSize(400, 200));
        var grid = Add<KivuExpandGridLayout>(setUp: grid => (grid.m_colContentWidget, grid.cellsPerLine) = (area, 4));
        for (var i = 0; i < 5; i++) Add<Widget>(grid.Transform);
        GameLoop.Step();

        // The area of 400 × 200 units is divided into four columns and two rows. The fifth cell is the first one in the second row.
        var last = grid.Transform.Child(4);
        Assert.Equal((400 / 4, 200 / 2, -200f / 2f), (last.Get<Widget>()!.width, last.Get<Widget>()!.height, last.LocalPosition.Y));

        // The fourth cell has three wider cells on its left now.
        area.width = 800;
        Assert.Equal((800 / 4, 3f * 200f), (last.Get<Widget>()!.width, grid.Transform.Child(3).LocalPosition.X));

        // The cells also follow while the grid is hidden.
        grid.Object.SetActive(false);
        area.width = 400;
        grid.Object.SetActive(true);
        Assert.Equal(400 / 4, last.Get<Widget>()!.width);
    }

    [Fact]
    public void Cells_of_a_fixed_size_have_a_gap_between_them()
    {
        var grid = Add<KivuGridLayout>(setUp: grid => (grid.m_CellSize, grid.m_Spacing) = (new(80f, 60f), new(20f, 0f)));
        Add<Widget>(grid.Transform);
        var second = Add<Widget>(grid.Transform);
        GameLoop.Step();
        Assert.Equal((80, 60, 80f + 20f), (second.width, second.height, second.Transform.LocalPosition.X));
    }

    [Theory]
    [InlineData(GridLayout.LineDirection.Horizontal, PivotPoint.TopLeft, 0f, -50f)]
    [InlineData(GridLayout.LineDirection.Vertical, PivotPoint.TopLeft, 100f, 0f)]
    [InlineData(GridLayout.LineDirection.Horizontal, PivotPoint.Center, -50f, -25f)]    // The middle of the four cells is at (0, 0).
    public void Third_cell_begins_the_second_line_of_two(GridLayout.LineDirection direction, PivotPoint pivot, float x, float y)
    {
        var grid = Add<GridLayout>(setUp: grid =>
        {
            grid.lineDirection = direction;
            grid.pivot = pivot;
            grid.cellsPerLine = 2;
            grid.cellWidth = 100f;
            grid.cellHeight = 50f;
        });
        // The second child is hidden and gets no cell, so the third cell contains the fourth child.
        for (var i = 0; i < 5; i++) Add<Widget>(grid.Transform).Object.SetActive(i != 1);
        GameLoop.Step();
        Assert.Equal(new(x, y, 0f), grid.Transform.Child(3).LocalPosition);
    }

    [Fact]
    public void Grid_can_move_itself_into_the_region_of_its_panel()
    {
        top.Get<WidgetPanel>()!.clipping = Clipping.SoftClip;
        top.Get<WidgetPanel>()!.SetRect(centerX: 0f, centerY: 0f, width: 408f, height: 408f);
        var grid = Add<GridLayout>(setUp: static grid => grid.staysInPanel = true);
        Add<Widget>(grid.Transform, static cell => cell.SetSize(100, 100));
        grid.Transform.LocalPosition = new(300f, -190f, 0f);
        GameLoop.Step();
        // Without its soft edge of 4 units, the region ends 200 units from its centre. The cell reaches 50 units beyond its own centre.
        Assert.Equal(new(200f - 50f, -200f + 50f, 0f), grid.Transform.LocalPosition);
    }

    [Fact]
    public void Table_fits_its_rows_and_columns_to_their_content()
    {
        var table = Add<TableLayout>(setUp: static table => table.columns = 2);
        // The columns are 40 and 60 units wide, and the rows 60 and 20 units high. Each widget touches the left side of its column, and is
        // vertically in the middle of its row. Its position is that of its centre.
        foreach (var size in (int[])[40, 60, 20]) Add<Widget>(table.Transform, cell => cell.SetSize(size, size));
        GameLoop.Step();
        Assert.Equal(
            [new(20f, -30f, 0f), new(70f, -30f, 0f), new(10f, -70f, 0f)],
            table.Transform.Children.Select(static cell => cell.LocalPosition));

        // A table that is filled while it is hidden is laid out when it is shown, even if a cell gets its size only then.
        top.SetActive(false);
        Add<Widget>(table.Transform, static cell => cell.SetSize(20, 20)).Object.Add<GrowsWhenCreated>();
        table.Reposition();
        top.SetActive(true);
        // The first layout happens at once, for code that measures the table in the same frame.
        Assert.Equal(-70f, table.Transform.Child(3).LocalPosition.Y);
        GameLoop.Step();
        // The new cell is 100 × 100 units large, so the second column and the second row have grown.
        Assert.Equal(
            [new(20f, -30f, 0f), new(70f, -30f, 0f), new(10f, -110f, 0f), new(90f, -110f, 0f)],
            table.Transform.Children.Select(static cell => cell.LocalPosition));
    }

    sealed class GrowsWhenCreated : Component
    {
        protected internal override void OnCreated() => Get<Widget>()!.SetSize(100, 100);
    }

    [Fact]
    public void Widget_is_resized_to_enclose_the_widgets_of_another_object()
    {
        var content = Add<Widget>(setUp: content => content.SetSize(300, 100));
        Add<Widget>(content.Transform, part => part.SetSize(100, 300));
        var bubble = Add<UIWidgetAdaption>();
        bubble.Object.Add<Widget>();
        (bubble.BoundRoot, bubble.Offset, bubble.isUpdate) = (content.Transform, new(40f, 20f), true);
        GameLoop.Step();
        // The content covers 300 × 300 units.
        Assert.Equal((300 + 40, 300 + 20), (bubble.m_widget!.width, bubble.m_widget.height));

        // Anchors of the listed widgets are updated before the measurement, so a change of their target is included.
        var frame = Add<Widget>(setUp: frame => frame.SetSize(500, 100));
        content.leftAnchor.Set(frame.Transform, relative: 0f, absolute: 0);
        content.rightAnchor.Set(frame.Transform, relative: 1f, absolute: 0);
        bubble.RefreshAnchorsBefore.Add(content);
        bubble.Reposition();
        Assert.Equal(500 + 40, bubble.m_widget.width);

        // A measurement that was requested while all objects were inactive happens in the next frame in which they are active.
        bubble.isUpdate = false;
        frame.width = 600;
        top.SetActive(false);
        bubble.Reposition();
        top.SetActive(true);
        GameLoop.Step();
        Assert.Equal(600 + 40, bubble.m_widget.width);

        // If only the bubble is inactive, it is resized at once.
        bubble.Object.SetActive(false);
        frame.width = 700;
        bubble.Reposition();
        Assert.Equal(700 + 40, bubble.m_widget.width);
    }

    [Fact]
    public void Image_and_text_are_centred_together()
    {
        var icon = Add<UIImage>(setUp: icon => icon.SetSize(40, 40));
        var text = Add<UILabel>(setUp: static text =>
        {
            text.font = SampleFonts.Sans;
            text.text = "1,250";
            text.overflow = LabelOverflow.ResizeFreely;
        });
        Add<SpriteLabelLayout>(setUp: layout => (layout.m_Sprite, layout.m_Label) = (icon, text)).SetLayOut();

        // The position of the icon is its right side, and that of the text its left side. Both ends are equally far from the centre at 0,
        // and there is a gap of 5 units between the icon and the text.
        float left = icon.Transform.LocalPosition.X - 40f, right = text.Transform.LocalPosition.X + text.textSize.X;
        Assert.Equal(0f, left + right, 0.01f);
        Assert.Equal(5f, text.Transform.LocalPosition.X - icon.Transform.LocalPosition.X, 0.01f);
    }

    /// <summary>
    /// The pair consists of a widget with a width of 40, a gap of 10 and a widget with a width of 60. So it is 110 units wide, and 50 units
    /// while the second widget is hidden. Both widgets get the same pivot as the pair, so the expected positions are those of their left
    /// sides, their centres or their right sides.
    /// </summary>
    [Theory]
    [InlineData(UIImageLabel.EPivot.Left, 0f, 40f + 10f, 0f)]
    // The left side of the pair is at minus half of its width.
    [InlineData(UIImageLabel.EPivot.Center, -110f / 2f + 40f / 2f, 110f / 2f - 60f / 2f, -50f / 2f + 40f / 2f)]
    // These are the positions of the right sides. The pair ends at 0.
    [InlineData(UIImageLabel.EPivot.Right, -(60f + 10f), 0f, -10f)]
    public void Two_widgets_keep_their_gap_and_a_hidden_one_has_no_width(UIImageLabel.EPivot pivot, float left, float right, float alone)
    {
        var pair = Add<UIImageLabel>();
        pair.left = Add<Widget>(pair.Transform, icon => icon.SetSize(40, 40));
        pair.right = Add<Widget>(pair.Transform, text => text.SetSize(60, 40));
        // The centres are 60 units apart, of which the widgets take 20 and 30. So the gap between them is 10 units wide.
        pair.right.Transform.LocalPosition = new(60f, 0f, 0f);
        pair.Pivot = pivot;
        Assert.Equal((left, right), (pair.left.Transform.LocalPosition.X, pair.right.Transform.LocalPosition.X));

        // The hidden widget has no width, but the pair still includes the gap.
        pair.right.Object.SetActive(false);
        GameLoop.Step();
        Assert.Equal(alone, pair.left.Transform.LocalPosition.X);
    }

    [Fact]
    public void Background_is_as_wide_as_the_wider_one_of_two_texts()
    {
        UILabel name = Text(), title = Text();
        var background = Add<UILabelAutoresizeBg>(setUp: background =>
        {
            background.resizeDir = UILabelAutoresizeBg.EResizeDir.Horizontal;
            background.lbl = name;
            background.lbl2 = title;
            background.pic = Add<UIImage>();
        });

        // The first text is the wider one. By default, the picture is 4 units wider than the text.
        const int margin = 4;
        background.SetText("Commander");
        Assert.Equal(name.width + margin, background.SetText2("of"));
        Assert.Equal(name.width + margin, background.pic!.width);

        UILabel Text() => Add<UILabel>(setUp: static text => (text.font, text.overflow) = (SampleFonts.Sans, LabelOverflow.ResizeFreely));
    }

    [Theory]
    [InlineData(0f, 1.2f)]
    [InlineData(-100f, 1.1f)]           // The scale decreases by 0.1 for every 100 units from the centre.
    [InlineData(300f, 1f)]              // The minimum scale is 1.
    public void Children_near_the_centre_are_larger(float x, float scale)
    {
        var row = Add<UICenterScale>(setUp: row => row.target = top.Transform);
        var child = Add<Widget>(row.Transform);
        child.Transform.LocalPosition = new(x, 0f, 0f);
        GameLoop.Step();
        Assert.Equal(scale, child.Transform.LocalScale.X, 0.0001f);
    }

    [Theory]
    // In a narrow window, the reference screen fills the whole width. Its own width is 9/16 of its height.
    [InlineData(100, 200, 9f / 16f * PictureHeightToWidth)]
    // In a wide window, the reference screen fills the whole height. This window is twice as wide as high.
    [InlineData(200, 100, 2f * PictureHeightToWidth)]
    public void Background_covers_windows_of_any_shape(int width, int height, float scale)
    {
        // Without scaling, the picture is as high as the reference screen, which makes it narrower than the window. The scale is the width
        // of the window divided by this width of the picture.
        var picture = Add<AdjustBgByWidth>();
        Window.Main!.Resize(width, height);
        // The UI notices the new size at the end of the first frame, and the picture is scaled in the second one.
        GameLoop.Step();
        GameLoop.Step();
        Assert.Equal(scale, picture.Transform.LocalScale.X, 0.001f);
    }
}
