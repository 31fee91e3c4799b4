using Trelm.Engine.Tests;
using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public sealed class DebugDrawingTests : DrawingTest
{
    readonly Camera camera = AddCamera();

    [Fact]
    public void Boxes_lines_and_circles_are_drawn_only_while_debug_drawing_is_on()
    {
        DebugUtil.Viewer = camera;
        foreach (var isOn in new[] { true, false })
        {
            DebugUtil.debugDraw = isOn;
            DebugUtil.DrawBounds(Bounds.FromCorners(new(-0.5f), new(0.5f)), Color.Red);
            DebugUtil.DrawLine(new(-0.5f, -0.8f, 0f), new(0.5f, -0.8f, 0f), Color.Green);
            // The circle lies flat, so the camera sees it as a line.
            DebugUtil.DrawCircle(new(0f, 0.8f, 0f), 0.5f, Color.Blue, 6);
            GameLoop.Step();

            // The screen shows the heights from -1 to 1, so the right edge of the box, at 0.5, is a quarter of the screen's height from the
            // middle. All lines are drawn 0.05 higher, so that the ground does not hide them.
            var boxRight = Pixel(Width / 2 + Height / 4, Height / 2);
            var lineMiddle = Pixel(Width / 2, (int)(Height * (-0.8f + 0.05f + 1f) / 2f));
            var circleMiddle = Pixel(Width / 2, (int)(Height * (0.8f + 0.05f + 1f) / 2f));
            AssertColor(isOn ? Color.Red : Color.Black, boxRight);
            AssertColor(isOn ? Color.Green : Color.Black, lineMiddle);
            AssertColor(isOn ? Color.Blue : Color.Black, circleMiddle);
            AssertColor(Color.Black, Pixel(Width / 2, Height / 2));     // The box has only edges.
        }
    }

    [Fact]
    public void The_console_draws_a_dark_background_only_in_its_own_area()
    {
        camera.Background = Color.White;
        _ = new GameObject("console", typeof(DebugPanelCtrl));
        GameLoop.Step();
        // The console is at the top of the screen. The rest stays white.
        Assert.InRange(Pixel(Width / 2, Height - 10).R, 0f, 0.9f);
        AssertColor(Color.White, Pixel(Width / 2, 10));
    }
}
