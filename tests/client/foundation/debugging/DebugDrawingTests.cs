using Trelm.Engine.Tests;
using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public sealed class DebugDrawingTests : DrawingTest
{
    readonly Camera camera = AddCamera();

    [Fact]
    public void A_box_is_outlined_while_that_is_on()
    {
        DebugUtil.Viewer = camera;
        foreach (var shown in new[] { true, false })
        {
            DebugUtil.debugDraw = shown;
            DebugUtil.DrawBounds(Bounds.FromCorners(new(-0.5f), new(0.5f)), Color.Red);
            GameLoop.Step();
            AssertColor(shown ? Color.Red : Color.Black, Pixel(Width / 2 + Height / 4, Height / 2));
            AssertColor(Color.Black, Pixel(Width / 2, Height / 2));
        }
    }

    [Fact]
    public void The_console_darkens_its_part_of_the_game()
    {
        camera.Background = Color.White;
        _ = new GameObject("console", typeof(DebugPanelCtrl));
        GameLoop.Step();
        Assert.InRange(Pixel(Width / 2, Height - 10).R, 0f, 0.9f);
        AssertColor(Color.White, Pixel(Width / 2, 10));
    }
}
