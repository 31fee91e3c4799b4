using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

public class LayoutTests : DrawingTest
{
    readonly GameObject top = new("top");

    public LayoutTests() => top.Add<WidgetPanel>();

    T Add<T>(Transform? above = null, Action<T>? setUp = null) where T : Component, new()
    {
        var target = new GameObject(typeof(T).Name);
        target.Transform.SetParent(above ?? top.Transform, keepWorld: false);
        return target.Add(setUp);
    }

    [Fact]
    public void Cells_share_out_a_room_and_follow_its_size()
    {
        var room = Add<Widget>(setUp: room => room.SetSize(400, 200));
        var grid = Add<KivuExpandGridLayout>(setUp: grid => (grid.m_colContentWidget, grid.cellsPerLine) = (room, 4));
        for (var i = 0; i < 5; i++) Add<Widget>(grid.Transform);
        GameLoop.Step();
        var last = grid.Transform.Child(4);
        Assert.Equal((100, 100, -100f), (last.Get<Widget>()!.width, last.Get<Widget>()!.height, last.LocalPosition.Y));
        room.width = 800;
        Assert.Equal((200, 600f), (last.Get<Widget>()!.width, grid.Transform.Child(3).LocalPosition.X));
    }

    [Fact]
    public void Cells_of_a_fixed_size_keep_their_distance()
    {
        var grid = Add<KivuGridLayout>(setUp: grid => (grid.m_CellSize, grid.m_Spacing) = (new(80f, 60f), new(20f, 0f)));
        Add<Widget>(grid.Transform);
        var second = Add<Widget>(grid.Transform);
        GameLoop.Step();
        Assert.Equal((80, 60, 100f), (second.width, second.height, second.Transform.LocalPosition.X));
    }

    [Fact]
    public void A_bubble_fits_what_it_surrounds()
    {
        var content = Add<Widget>(setUp: content => content.SetSize(300, 100));
        Add<Widget>(content.Transform, part => part.SetSize(100, 300));
        var bubble = Add<UIWidgetAdaption>();
        bubble.Object.Add<Widget>();
        (bubble.BoundRoot, bubble.Offset, bubble.isUpdate) = (content.Transform, new(40f, 20f), true);
        GameLoop.Step();
        Assert.Equal((340, 320), (bubble.m_widget!.width, bubble.m_widget.height));
    }

    [Fact]
    public void An_icon_and_its_text_stand_in_the_middle_together()
    {
        var icon = Add<UIImage>(setUp: icon => icon.SetSize(40, 40));
        var text = Add<UILabel>(setUp: text => (text.font, text.text, text.overflow) = (SampleFonts.Sans, "1,250", LabelOverflow.ResizeFreely));
        Add<SpriteLabelLayout>(setUp: layout => (layout.m_Sprite, layout.m_Label) = (icon, text)).SetLayOut();
        float left = icon.Transform.LocalPosition.X - 40f, right = text.Transform.LocalPosition.X + text.textSize.X;
        Assert.Equal(0f, left + right, 0.01f);
        Assert.Equal(5f, text.Transform.LocalPosition.X - icon.Transform.LocalPosition.X, 0.01f);
    }

    [Theory]
    [InlineData(0f, 1.2f)]
    [InlineData(-100f, 1.1f)]
    [InlineData(300f, 1f)]
    public void What_is_near_the_middle_is_larger(float at, float scale)
    {
        var strip = Add<UICenterScale>(setUp: strip => strip.target = top.Transform);
        var child = Add<Widget>(strip.Transform);
        child.Transform.LocalPosition = new(at, 0f, 0f);
        GameLoop.Step();
        Assert.Equal(scale, child.Transform.LocalScale.X, 0.0001f);
    }

    [Theory]
    [InlineData(100, 200, 1.218f)]      // the same in every window slimmer than 9 to 16
    [InlineData(200, 100, 4.3307f)]
    public void A_background_covers_windows_of_any_shape(int width, int height, float scale)
    {
        var picture = Add<AdjustBgByWidth>();
        Window.Main!.Resize(width, height);
        GameLoop.Step();
        GameLoop.Step();
        Window.Main.Resize(Width, Height);
        Assert.Equal(scale, picture.Transform.LocalScale.X, 0.001f);
    }
}
