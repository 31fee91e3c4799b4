using Trelm.Engine.Tests;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Tests.Foundation;

public sealed class DynamicResolutionTests : DrawingTest
{
    readonly Camera camera = AddCamera();
    RenderTexture? target;

    public DynamicResolutionTests()
    {
        camera.Background = Color.Blue;
        DynamicResolutionCtrl.Instance.SetRenderCamera(camera);
        // Register after the controller, which sets the camera's target in the same event.
        Camera.BeforeRender += StoreTarget;
    }

    public override void Dispose()
    {
        Camera.BeforeRender -= StoreTarget;
        base.Dispose();
    }

    /// <summary>The size of the texture is a share of the screen's size. At the level Off, there is no texture.</summary>
    [Theory]
    [InlineData(FeatureLevel.Low, (int)(Width * 0.7f), (int)(Height * 0.7f))]
    [InlineData(FeatureLevel.Middle, (int)(Width * 0.9f), (int)(Height * 0.9f))]
    [InlineData(FeatureLevel.High, Width, Height)]
    [InlineData(FeatureLevel.Off, 0, 0)]
    public void The_quality_level_sets_the_size_of_the_texture_which_fills_the_screen(FeatureLevel level, int width, int height)
    {
        // Begin with a texture as large as the screen. The levels Low and Middle have to replace it, and the level Off has to remove it.
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.DynamicResolution, FeatureLevel.High);
        GameLoop.Step();
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.DynamicResolution, level);
        // The red square fills the upper right corner of the screen. The rest shows the background of the camera, which is blue.
        Graphics.DrawMesh(Square(1f), Matrix.Translate(new(Width / (float)Height - 0.5f, 0.5f, 0f)), Plain(Color.Red));
        GameLoop.Step();
        Assert.Equal((width, height), (target?.Width ?? 0, target?.Height ?? 0));
        AssertColor(Color.Red, Pixel(Width - 3, Height - 3));
        AssertColor(Color.Blue, Pixel(3, 3));
        Assert.Null(camera.Target);     // The texture is the camera's target only while the camera draws.
        // The camera draws into the whole texture, whatever its size.
        Assert.Equal(1f, ShaderGlobals.GetFloat("_DynamicScaling"));
    }

    [Fact]
    public void A_lower_scale_uses_only_a_corner_of_the_texture()
    {
        DynamicResolutionCtrl.Instance.dynamicScale = 0.5f;
        GameLoop.Step();
        var first = target;
        GameLoop.Step();
        Assert.Same(first, target);     // Every frame uses the same texture.
        Assert.Equal(0.5f, ShaderGlobals.GetFloat("_DynamicScaling"));
        // The camera draws only into the lower left quarter of the texture, which is then stretched over the whole screen. The rest of the
        // texture stays empty.
        AssertColor(Color.Blue, Pixel(Width - 2, Height - 2));
        AssertColor(default, Shot(target).GetPixel(Width - 2, Height - 2));
    }

    /// <summary>At the level Low, the texture has 0.7 times the width and the height of the window.</summary>
    [Theory]
    [InlineData(Width / 2, Height, (int)(Width / 2 * 0.7f), (int)(Height * 0.7f))]
    [InlineData(1, Height, 1, (int)(Height * 0.7f))]    // The texture is at least one pixel wide.
    public void The_size_of_the_texture_follows_the_size_of_the_window(int windowWidth, int windowHeight, int width, int height)
    {
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.DynamicResolution, FeatureLevel.Low);
        GameLoop.Step();
        Window.Main!.Resize(windowWidth, windowHeight);
        try
        {
            GameLoop.Step();
            Assert.Equal((width, height), (target!.Width, target.Height));
        }
        finally { Window.Main.Resize(Width, Height); }
    }

    [Fact]
    public void The_camera_of_the_world_draws_into_the_texture()
    {
        // Remove the camera from the controller. When the world is created, it passes the main camera to the controller again.
        DynamicResolutionCtrl.Instance.SetRenderCamera(null);
        camera.IsMain = true;
        _ = new GameObject("world", typeof(World2D));
        GameLoop.Step();
        Assert.NotNull(target);
    }

    void StoreTarget(Camera drawn) => target = drawn.Target;
}
