/*
 * Converts sample colours to HSV and back, and checks the HSV values as well as the final colour.
 */
namespace Trelm.Engine.Tests;

public class ColorTests
{
    [Theory]
    [InlineData(1f, 0f, 0f, 0f, 1f, 1f)]
    [InlineData(0f, 0.5f, 0.25f, 150f, 1f, 0.5f)]
    [InlineData(0.2f, 0.2f, 1f, 240f, 0.8f, 1f)]
    [InlineData(1f, 0f, 0.5f, 330f, 1f, 1f)]
    [InlineData(0.3f, 0.3f, 0.3f, 0f, 0f, 0.3f)]
    [InlineData(0f, 0f, 0f, 0f, 0f, 0f)]
    public void Converting_a_colour_to_hsv_and_back_returns_the_same_colour(
        float r, float g, float b, float degrees, float saturation, float value)
    {
        var hsv = new Color(r, g, b).ToHsv();
        // Hue is a share of the full circle, so 150 degrees becomes 0.4167. Grey and black must
        // give 0.
        Assert.Equal(degrees / 360f, hsv.Hue, 4);
        Assert.Equal((saturation, value), (hsv.Saturation, hsv.Value));
        var back = Color.FromHsv(hsv.Hue, hsv.Saturation, hsv.Value);
        // The distance spans four components, so a changed alpha fails too.
        Assert.True(Vector4.Distance(back, new Color(r, g, b)) < 0.0001f, back.ToString());
    }
}
