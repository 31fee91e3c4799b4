namespace Trelm.Engine.Tests;

public class WindowTests
{
    [Theory]
    [InlineData(1920, 1040, 540, 960)]
    [InlineData(1280, 720, 378, 672)]    // The title bar needs 48 of the 720 pixels.
    [InlineData(480, 1080, 480, 853)]
    [InlineData(0, 0, 540, 960)]         // The system does not report the size.
    public void New_window_fits_on_the_screen(int screenWidth, int screenHeight, int width, int height) =>
        Assert.Equal((width, height), Window.FitInto(new() { w = screenWidth, h = screenHeight }, 540, 960));
}
