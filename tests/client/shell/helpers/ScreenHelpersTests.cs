using Trelm.Engine.Tests;
using Trelm.Shell;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests the script helpers that need drawing: screenshots, and positions of characters in labels.</summary>
public sealed class ScreenHelpersTests : DrawingTest
{
    [Fact]
    public void Screenshots_are_taken_at_the_end_of_the_frame_and_share_one_texture()
    {
        var camera = AddCamera();
        camera.Background = Color.Red;
        var calls = 0;
        LuaAssistantCommonUtil.CaptureScreenCapture(() => calls++);
        // The frame has not ended yet, so there is no screenshot.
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

    /// <summary>
    /// The label is 100 wide and 60 high. Its left and its upper edge have these coordinates when the pivot is the origin.
    /// </summary>
    [Theory]
    [InlineData(PivotPoint.TopLeft, 0f, 0f)]
    [InlineData(PivotPoint.Center, -50f, 30f)]
    [InlineData(PivotPoint.BottomRight, -100f, 60f)]
    public void Character_positions_are_relative_to_the_pivot(PivotPoint pivot, float left, float top)
    {
        const int LineHeight = 20;
        var label = new GameObject("label").Add<UILabel>();
        label.pivot = pivot;
        label.font = SampleFonts.Sans;
        label.fontSize = LineHeight;
        label.alignment = LabelAlignment.Left;
        label.SetSize(100, 60);
        label.overflow = LabelOverflow.ClampContent;
        // The text has three printed characters, and a line break at index 2. Each printed character has two corners in the list: first its
        // bottom left corner, and then its top right one.
        const string Text = "ab\nc";
        LuaAssistantCommonUtil.UpdateCharacterPosition(label, Text, out var corners, out var indices);
        Assert.Equal([0, 1, 3], indices);
        Assert.Equal(new(left, top - LineHeight), new Vector2(corners[0].X, corners[0].Y));

        // The line break has no position. The result is then the centre of the last printed character of the whole text, which is "c".
        var centreOfLast = (corners[4] + corners[5]) / 2f;
        Assert.Equal(new Vector2(centreOfLast.X, centreOfLast.Y), LuaAssistantCommonUtil.CalculateSinglePosition(label, Text, index: 2));

        // The measured box begins as a point at the pivot, and grows until it contains the text. So its width reaches from the left edge of
        // the text to its right edge or, if that is farther to the right, to the pivot.
        const float Pivot = 0f;
        var rightEdgeOfFirstLine = corners[3].X;
        var width = MathF.Max(rightEdgeOfFirstLine, Pivot) - left;
        Assert.Equal(width, LuaAssistantCommonUtil.CalculatePrintedSize(label, Text).X, 0.01f);
    }
}
