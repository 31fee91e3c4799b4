using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class TestLineInScreenTests : RunTest
{
    /// <summary>
    /// The free part of the screen is not covered by panels. It goes from 0.05 to 0.95 on the x axis, and from 0.25 to 0.9 on the y axis.
    /// The expected number tells where the line enters this part, from 0 (the start of the line) to 1 (its end). It is also 1 if this never
    /// happens.
    /// </summary>
    [Theory]
    [InlineData(0.5f, 0.5f, 0f, 0f, 0f)]            // The line starts in the free part.
    [InlineData(0.5f, 0f, 0.5f, 0.5f, 0.5f)]        // The line leads upwards from 0 to 0.5, and enters at 0.25.
    [InlineData(0f, 0f, 0f, 1f, 1f)]                // The line never enters the free part.
    [InlineData(0f, 0.25f, 0.5f, 0.25f, 0.1f)]      // The line runs along the lower edge and enters at the left one.
    [InlineData(1f, 1f, 0f, 0f, 0.1f)]              // The line enters at the upper edge.
    [InlineData(0f, 0.2f, 0.04f, 0.5f, 1f)]         // The line stays to the left of the free part.
    public void The_point_where_a_line_enters_the_free_part_of_the_screen_is_found(
        float x0, float y0, float x1, float y1, float expected) =>
        Assert.Equal(expected, TestLineInScreen.GetLineScreenColliderPercent(new(x0, y0), new Vector2(x1, y1)), 5);

    [Fact]
    public void A_point_behind_the_camera_counts_as_just_in_front_of_it()
    {
        // Panels cover the edges of the screen, and the part between them is free. Both functions return where a line enters the free part,
        // from 0 (the start of the line) to 1 (its end). The camera is at the origin.
        var camera = new GameObject("camera").Add<Camera>();
        // The first line starts in the free part, in the middle of the screen, and ends behind the camera.
        Assert.Equal(0f, TestLineInScreen.GetLineScreenColliderPercent(camera, new(0, 0, 10), new Vector3(0, 9, -5)));
        // The second line starts behind and below the camera, and ends in the middle of the screen. Its start is moved to 0.05 units in
        // front of the camera, and is still 5 units below it. With a field of view of 60 degrees, the screen shows a height of only
        // 2 * tan(30 degrees) * 0.05 = 0.058 units there. So the start lies 5 / 0.058 = 87 screen heights below the middle. The free part
        // begins 0.25 screen heights below the middle, so the line enters it at 1 - 0.25 / 87 = 0.997.
        Assert.InRange(Shell.LuaAssistantCommonUtil.GetLineInScreenPercent(camera, new(0, -5, -5), new Vector3(0, 0, 10)), 0.99f, 0.9999f);
    }
}
