using Trelm.Engine.Tests;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Tests.Foundation;

public sealed class DynamicResolutionTests : DrawingTest
{
    readonly Camera camera = AddCamera();
    RenderTexture? drawnInto;

    public DynamicResolutionTests()
    {
        camera.Background = Color.Blue;
        Camera.BeforeRender += Look;
        DynamicResolutionCtrl.Instance.SetRenderCamera(camera);
        Camera.BeforeRender -= Look;
        Camera.BeforeRender += Look;    // after the controller
    }

    public override void Dispose()
    {
        Camera.BeforeRender -= Look;
        base.Dispose();
    }

    [Theory]
    [InlineData(FeatureLevel.Low, 89, 67)]
    [InlineData(FeatureLevel.Middle, 115, 86)]
    [InlineData(FeatureLevel.High, 128, 96)]
    [InlineData(FeatureLevel.Off, 0, 0)]
    public void The_level_decides_the_size_and_the_picture_fills_the_screen(FeatureLevel level, int width, int height)
    {
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.DynamicResolution, FeatureLevel.High);
        GameLoop.Step();
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.DynamicResolution, level);
        Graphics.DrawMesh(Square(1f), Matrix.Translate(new(Width / (float)Height - 0.5f, 0.5f, 0f)), Plain(Color.Red));
        GameLoop.Step();
        Assert.Equal((width, height), (drawnInto?.Width ?? 0, drawnInto?.Height ?? 0));
        AssertColor(Color.Red, Pixel(Width - 3, Height - 3));
        AssertColor(Color.Blue, Pixel(3, 3));
        Assert.Null(camera.Target);
        Assert.Equal(1f, ShaderGlobals.GetFloat("_DynamicScaling"));
    }

    [Fact]
    public void A_smaller_scale_uses_a_corner_of_the_texture()
    {
        DynamicResolutionCtrl.Instance.dynamicScale = 0.5f;
        GameLoop.Step();
        var first = drawnInto;
        GameLoop.Step();
        Assert.Same(first, drawnInto);
        Assert.Equal(0.5f, ShaderGlobals.GetFloat("_DynamicScaling"));
        AssertColor(Color.Blue, Pixel(Width - 2, Height - 2));
        AssertColor(default, Shot(drawnInto).GetPixel(Width - 2, Height - 2));
    }

    [Theory]
    [InlineData(Width / 2, Height, 44, 67)]
    [InlineData(1, Height, 1, 67)]    // never nothing
    public void The_texture_follows_the_size_of_the_window(int windowWidth, int windowHeight, int width, int height)
    {
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.DynamicResolution, FeatureLevel.Low);
        GameLoop.Step();
        Window.Main!.Resize(windowWidth, windowHeight);
        try
        {
            GameLoop.Step();
            Assert.Equal((width, height), (drawnInto!.Width, drawnInto.Height));
        }
        finally { Window.Main.Resize(Width, Height); }
    }

    [Fact]
    public void It_is_the_worlds_camera_that_draws_smaller()
    {
        DynamicResolutionCtrl.Instance.SetRenderCamera(null);
        camera.IsMain = true;
        _ = new GameObject("world", typeof(World2D));
        GameLoop.Step();
        Assert.NotNull(drawnInto);
    }

    void Look(Camera drawn) => drawnInto = drawn.Target;
}
