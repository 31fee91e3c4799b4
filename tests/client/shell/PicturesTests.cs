using Trelm.Content;
using Trelm.Engine.Tests;
using Trelm.Shell;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests blurred textures and live pictures of officers, drawn with the shaders of the sample.</summary>
public sealed class PicturesTests : DrawingTest
{
    public PicturesTests()
    {
        LoaderConfig.CurrentLoadMode = LoaderMode.ResourcesLoader;
        foreach (var name in (string[])["gaussianblur", "lerptexture"])
            Shader.Load(File.ReadAllBytes(Path.Combine(SampleFonts.Sample, $"assets/trelm/data/shaders/{name}.shader")), name);
    }

    /// <summary>Creates a texture whose left half is white and whose right half is black.</summary>
    static Texture2D HalfWhite()
    {
        var picture = new Texture2D(64, 32);
        for (var y = 0; y < 32; y++)
            for (var x = 0; x < 64; x++) picture.SetPixel(x, y, x < 32 ? Color.White : Color.Black);
        picture.Apply();
        return picture;
    }

    [Fact]
    public void Strength_decides_how_blurred_the_image_is()
    {
        // The left half of the texture is white, and the right half is black. The texture keeps its size when it is blurred.
        var sharp = HalfWhite();
        var image = new GameObject("image").Add<UIImage>(made => made.texture = sharp);
        var blur = image.Object.Add<TextureBlurComponent>(made => made._downSample = 0);
        // At strength 0, which is the default, the image shows the original texture.
        blur.InitTextures();
        Assert.Same(sharp, image.mainTexture);

        // The blur brightens the black pixels beside the white half.
        blur.SetLerp(1f);
        var fullBrightness = BrightnessBesideEdge();
        Assert.InRange(fullBrightness, 0.05f, 0.45f);

        // At half strength, the pixels are half as bright.
        blur.SetLerp(0.5f);
        Assert.Equal(fullBrightness / 2f, BrightnessBesideEdge(), 0.02f);

        blur.SetLerp(0f);
        Assert.Same(sharp, image.mainTexture);

        // Returns the brightness of a pixel on the dark side of the edge, which is in the middle of the texture (x = 32).
        float BrightnessBesideEdge() => Shot((RenderTexture)image.mainTexture!).GetPixel(33, 16).R;
    }

    [Fact]
    public void Screenshot_is_released_with_the_last_window_that_shows_it()
    {
        // The blurred copy of the screenshot has a third of its size.
        const int Reduction = 3;
        AddCamera();
        TextureBlurComponent[] windows = [Open(), Open()];
        GameLoop.Step();
        var shown = windows[0].Get<UIImage>()!.mainTexture!;
        Assert.Equal((Width / Reduction, "[TextureBlur-BlurRT]"), (shown.Width, shown.Name));

        // The second window still shows the screenshot.
        EngineObject.DestroyNow(windows[0].Object);
        Assert.NotNull(LuaAssistantCommonUtil.screenshot);

        // Take another screenshot, which is twice as wide.
        Window.Main!.Resize(Width * 2, Height);
        windows[1].TryBlurManually();
        GameLoop.Step();
        Window.Main.Resize(Width, Height);
        Assert.Equal(Width * 2, LuaAssistantCommonUtil.screenshot.Width);
        // A third of this width is 85 pixels. An image rounds odd sizes up and leaves the additional pixels empty, which would be visible
        // as a line at the edge of the window. So the copy is made one pixel wider.
        Assert.Equal(Width * 2 / Reduction + 1, windows[1].Get<UIImage>()!.mainTexture!.Width);

        EngineObject.DestroyNow(windows[1].Object);
        Assert.Null(LuaAssistantCommonUtil.screenshot);

        static TextureBlurComponent Open()
        {
            const float CompletelyBlurred = 1f;
            var blur = new GameObject("window").Add<UIImage>().Object.Add<TextureBlurComponent>(made => made._lerp = CompletelyBlurred);
            blur.TryBlurManually();
            return blur;
        }
    }

    [Fact]
    public void Screenshot_is_cropped_when_the_window_changes_its_proportions()
    {
        AddCamera();
        var image = new GameObject("window").Add<UIImage>(made => made.SetSize(Width, Height));
        image.Object.Add<TextureBlurComponent>().TryBlurManually();
        GameLoop.Step();
        // An image with the proportions of the screenshot shows all of it. Others show only a part, so that nothing is stretched: an image
        // that is too high for its width shows half of the width here, and an image that is too wide shows a quarter of the height.
        Assert.Equal(Vector2.One, Shown(Width * 2, Height * 2));
        Assert.Equal(new(0.5f, 1f), Shown(Width, Height * 2));
        Assert.Equal(new(1f, 0.25f), Shown(Width * 4, Height));

        Vector2 Shown(int width, int height)
        {
            // Return the visible part of the screenshot in an image of this size: its width and height as fractions of the screenshot.
            image.SetSize(width, height);
            // These are the points of the screenshot that appear in the four corners of the image.
            List<Vector2> corners = [];
            image.OnFill([], corners, []);
            // Opposite corners add up to (1, 1) when the visible part is in the middle of the screenshot.
            Assert.Equal(Vector2.One, corners[0] + corners[2]);
            return corners[2] - corners[0];
        }
    }

    [Fact]
    public void Image_shows_what_the_camera_of_the_officer_draws()
    {
        var camera = AddCamera();
        camera.Background = Color.Red;
        var image = new GameObject("image").Add<UIImage>(made => made.SetSize(32, 16));
        var officer = new GameObject("officer").Add<OfficerRenderTexture>(added =>
        {
            added.renderCam = camera;
            added.officer = image;
        });
        officer.StartSetRenderTexture();
        GameLoop.Step();
        var picture = (RenderTexture)image.mainTexture!;
        Assert.Equal((32, 16), (picture.Width, picture.Height));
        AssertColor(Color.Red, Shot(picture).GetPixel(5, 5));
        // The picture becomes transparent, and is then removed from the image.
        officer.ClearOutRenderTexture();
        Assert.Equal(0f, Shot(picture).GetPixel(5, 5).A);
        officer.StopSetRenderTexture();
        Assert.Null(image.mainTexture);
    }

    [Fact]
    public void Camera_blur_keeps_its_first_picture_until_it_is_reset()
    {
        var camera = AddCamera();
        camera.Background = Color.White;
        var blur = camera.Object.Add<CameraBlurEffect>();
        blur.SetBlurType((int)CameraBlurEffect.BlurType.Gaussian);
        blur.SetLerp(0.5f);
        var door = new GameObject("door");
        door.Transform.Position = new(0.5f, 0f, 0f);
        door.Add<MeshRenderer>(added =>
        {
            added.Mesh = Square();
            added.SharedMaterial = Plain(Color.Black);
        });
        GameLoop.Step();
        // The left edge of the black door is in the middle of the screen, at x = 64. The blur makes the pixels beside it grey.
        Assert.InRange(Pixel(65, 48).R, 0.1f, 0.9f);

        // The first picture, with its white background, is kept. At half strength, it turns the new black background grey.
        camera.Background = Color.Black;
        GameLoop.Step();
        AssertColor(Color.Grey, Pixel(5, 5));

        // Such a small strength switches the effect off.
        blur.SetLerp(0.01f);
        GameLoop.Step();
        AssertColor(Color.Black, Pixel(5, 5));

        // After a reset, the next frame creates a new blurred picture, with the black background. The frame after it shows this picture
        // blended over that of the camera.
        blur.Reset();
        blur.SetLerp(1f);
        GameLoop.Step();
        GameLoop.Step();
        AssertColor(Color.Black, Pixel(5, 5));

        // The effect is enabled, but has no type to draw.
        blur.SetBlurType((int)CameraBlurEffect.BlurType.None);
        GameLoop.Step();
        Assert.StartsWith("BlurType Error.BlurType = 0", Assert.Single(Errors));
        Errors.Clear();
    }
}
