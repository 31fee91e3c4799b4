using Trelm.Engine.Tests;
using Trelm.Shell;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>The script helpers that need drawing: screenshots, and positions of characters in labels.</summary>
public sealed class ScreenHelpersTests : DrawingTest
{
    [Fact]
    public void Screenshots_are_taken_at_the_end_of_the_frame_and_share_one_texture()
    {
        var camera = AddCamera();
        camera.Background = Color.Red;
        var calls = 0;
        LuaAssistantCommonUtil.CaptureScreenCapture(() => calls++);
        Assert.Null(LuaAssistantCommonUtil.screenshot);
        GameLoop.Step();
        var first = LuaAssistantCommonUtil.screenshot;
        Assert.Equal((1, "[ScreenShot-RT]", Width), (calls, first!.Name, first.Width));
        AssertColor(Color.Red, Shot(first).GetPixel(5, 5));
        // The next screenshot replaces the content of the same texture.
        LuaAssistantCommonUtil.CaptureScreenCapture(null);
        GameLoop.Step();
        Assert.Same(first, LuaAssistantCommonUtil.screenshot);
        LuaAssistantCommonUtil.ReleaseScreenCapture();
        Assert.Null(LuaAssistantCommonUtil.screenshot);
    }

    [Theory]
    [InlineData(PivotPoint.TopLeft, 0f, 0f)]
    [InlineData(PivotPoint.Center, -50f, 30f)]
    [InlineData(PivotPoint.BottomRight, -100f, 60f)]
    public void Character_positions_are_relative_to_the_pivot(PivotPoint pivot, float left, float top)
    {
        var label = new GameObject("label").Add<UILabel>();
        label.pivot = pivot;
        label.font = SampleFonts.Sans;
        label.fontSize = 20;
        label.alignment = LabelAlignment.Left;
        label.SetSize(100, 60);
        label.overflow = LabelOverflow.ClampContent;
        LuaAssistantCommonUtil.UpdateCharacterPosition(label, "ab\nc", out var verts, out var indices);
        Assert.Equal([0, 1, 3], indices);
        Assert.Equal(new(left, top - 20f), new Vector2(verts[0].X, verts[0].Y));

        // A line break is not printed, so the position of the last printed character is returned.
        var last = (verts[4] + verts[5]) / 2f;
        Assert.Equal(new Vector2(last.X, last.Y), LuaAssistantCommonUtil.CalculateSinglePosition(label, "ab\nc", 2));
        // The measured box also contains the pivot.
        Assert.Equal(left < 0f ? -left : verts[3].X, LuaAssistantCommonUtil.CalculatePrintedSize(label, "ab\nc").X, 0.01f);
    }
}
