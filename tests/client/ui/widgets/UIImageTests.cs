using Trelm.Content;
using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests how images hold references on their assets, and how they change their texture.</summary>
public class UIImageTests : DrawingTest
{
    readonly Texture2D texture = new(8, 8) { Name = "picture" };
    readonly GameObject atlas = GameObject.Template("atlas");

    public UIImageTests()
    {
        LoaderConfig.CurrentLoadMode = LoaderMode.ResourcesLoader;
        atlas.Add<PictureAtlas>(added =>
        {
            added.atlasMaterial = new(Shader.Find("Unlit/Texture")) { MainTexture = new Texture2D(16, 16) };
            added.entries = [new() { name = "star", width = 7, height = 4 }, new() { name = "moon", x = 8, width = 8, height = 8 }];
        });
        ResourcesMgr.Instance.AddAsset("picture.png", texture);
        ResourcesMgr.Instance.AddAsset("atlas.prefab", atlas);
    }

    /// <summary>Returns the number of references that images hold on an asset. This test itself holds one more.</summary>
    static int References(string path) => ResourcesMgr.Instance.GetAssetProxy(path)!.referCount - 1;

    [Fact]
    public void Image_holds_a_reference_only_on_the_asset_that_it_shows()
    {
        // Setting the same texture twice takes only one reference.
        var image = new GameObject("image").Add<UIImage>();
        image.mainTexture = texture;
        image.mainTexture = texture;
        Assert.Equal((1, 0), (References("picture.png"), References("atlas.prefab")));

        // The image now shows the first picture of an atlas, and then the texture again.
        image.atlas = atlas.Get<PictureAtlas>();
        Assert.Equal((0, 1), (References("picture.png"), References("atlas.prefab")));
        Assert.Equal("star", image.spriteName);
        image.mainTexture = texture;
        Assert.Equal((1, 0), (References("picture.png"), References("atlas.prefab")));
        Assert.Same(texture, image.mainTexture);

        // Setting the property "texture" changes no references. So the image still holds that on "picture.png", until it is destroyed.
        image.texture = new Texture2D(1, 1);
        EngineObject.DestroyNow(image.Object);
        Assert.Equal(0, References("picture.png"));
    }

    [Fact]
    public void Image_that_is_alone_in_its_batch_shows_a_new_texture_and_material()
    {
        AddCamera(Height / 2f);
        var image = new GameObject("panel").Add<WidgetPanel>().Object.Add<UIImage>(static image => image.SetSize(40, 40));
        foreach (var (shown, color) in new[] { (Texture2D.White, Color.White), (Texture2D.Grey, Color.Grey) })
        {
            image.mainTexture = shown;
            GameLoop.Step();
            AssertColor(color, Pixel(Width / 2, Height / 2));
        }
        image.material = Plain(Color.Red);
        GameLoop.Step();
        AssertColor(Color.Red, Pixel(Width / 2, Height / 2));
    }

    [Theory]
    [InlineData(false, "picture.png")]
    [InlineData(true, "atlas.prefab")]
    public void Image_that_is_destroyed_before_it_was_active_releases_its_asset(bool thenAtlas, string held)
    {
        var hidden = new GameObject("hidden");
        hidden.SetActive(false);
        var image = hidden.Add<UIImage>();
        image.mainTexture = texture;
        if (thenAtlas) image.atlas = atlas.Get<PictureAtlas>();
        EngineObject.DestroyNow(hidden);

        // An image that was never active is not notified of its destruction, so it cannot release its asset. UIImageResMgr does this in the
        // next frame.
        Assert.Equal(1, References(held));
        GameLoop.Step();
        Assert.Equal(0, References(held));
    }

    [Fact]
    public void Animation_without_loop_keeps_showing_its_last_picture()
    {
        var image = new GameObject("image").Add<UIImage>();
        image.atlas = atlas.Get<PictureAtlas>();
        var animation = image.Object.Add<UIImageAnimation>(static animation => (animation.loop, animation.framesPerSecond) = (false, 10));

        // The frames are in the order of their names, so the animation shows the moon first and ends with the star. At its end, the index
        // returns to the first frame, but the image keeps showing the last one.
        for (var i = 0; i < 8; i++) GameLoop.Step(0.06f);
        Assert.Equal(("star", 0, false), (image.spriteName, animation.frameIndex, animation.isPlaying));
        // The image has the size of the star, which is 7 × 4, rounded up to even numbers.
        Assert.Equal((8, 4), (image.width, image.height));

        animation.ResetToBeginning();
        Assert.Equal(("moon", true), (image.spriteName, animation.isPlaying));
    }
}
