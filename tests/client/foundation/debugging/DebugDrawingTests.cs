using Trelm.Engine.Tests;
using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public sealed class DebugDrawingTests : DrawingTest
{
    readonly Camera camera = AddCamera();

    [Fact]
    public void Boxes_lines_and_circles_are_drawn_while_that_is_on()
    {
        DebugUtil.Viewer = camera;
        foreach (var shown in new[] { true, false })
        {
            DebugUtil.debugDraw = shown;
            DebugUtil.DrawBounds(Bounds.FromCorners(new(-0.5f), new(0.5f)), Color.Red);
            DebugUtil.DrawLine(new(-0.5f, -0.8f, 0f), new(0.5f, -0.8f, 0f), Color.Green);
            // seen from its side
            DebugUtil.DrawCircle(new(0f, 0.8f, 0f), 0.5f, Color.Blue, 6);
            GameLoop.Step();
            AssertColor(shown ? Color.Red : Color.Black, Pixel(Width / 2 + Height / 4, Height / 2));
            AssertColor(shown ? Color.Green : Color.Black, Pixel(Width / 2, (int)(Height * 0.125f)));
            AssertColor(shown ? Color.Blue : Color.Black, Pixel(Width / 2, (int)(Height * 0.925f)));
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
