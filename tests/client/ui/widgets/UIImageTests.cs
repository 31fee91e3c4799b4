using Trelm.Content;
using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

public class UIImageTests : DrawingTest
{
    readonly Texture2D texture = new(8, 8) { Name = "picture" };
    readonly GameObject atlas = GameObject.Template("atlas");

    public UIImageTests()
    {
        LoaderConfig.CurrentLoadMode = LoaderMode.ResourcesLoader;
        atlas.Add<PictureAtlas>(atlas =>
        {
            atlas.atlasMaterial = new(Shader.Find("Unlit/Texture")) { MainTexture = new Texture2D(16, 16) };
            atlas.entries = [new() { name = "star", width = 7, height = 4 }, new() { name = "moon", x = 8, width = 8, height = 8 }];
        });
        ResourcesMgr.Instance.AddAsset("picture.png", texture);
        ResourcesMgr.Instance.AddAsset("atlas.prefab", atlas);
    }

    static int Holds(string path) => ResourcesMgr.Instance.GetAssetProxy(path)!.referCount - 1;

    [Fact]
    public void An_image_holds_what_it_shows_and_nothing_else()
    {
        var image = new GameObject("image").Add<UIImage>();
        image.mainTexture = texture;
        image.mainTexture = texture;
        Assert.Equal((1, 0), (Holds("picture.png"), Holds("atlas.prefab")));
        image.atlas = atlas.Get<PictureAtlas>();
        Assert.Equal((0, 1), (Holds("picture.png"), Holds("atlas.prefab")));
        Assert.Equal("star", image.spriteName);
        image.mainTexture = texture;
        Assert.Equal((1, 0), (Holds("picture.png"), Holds("atlas.prefab")));
        Assert.Same(texture, image.mainTexture);
        // the raw field changes no hold
        image.texture = new Texture2D(1, 1);
        EngineObject.DestroyNow(image.Object);
        Assert.Equal(0, Holds("picture.png"));
    }

    [Fact]
    public void An_image_alone_in_its_batch_changes_in_place()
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
    public void What_a_never_shown_image_held_is_given_back(bool thenAtlas, string held)
    {
        var hidden = new GameObject("hidden");
        hidden.SetActive(false);
        var image = hidden.Add<UIImage>();
        image.mainTexture = texture;
        if (thenAtlas) image.atlas = atlas.Get<PictureAtlas>();
        EngineObject.DestroyNow(hidden);
        Assert.Equal(1, Holds(held));
        GameLoop.Step();
        Assert.Equal(0, Holds(held));
    }

    [Fact]
    public void A_flip_book_without_loop_ends_on_its_last_picture()
    {
        var image = new GameObject("image").Add<UIImage>();
        image.atlas = atlas.Get<PictureAtlas>();
        var book = image.Object.Add<UIImageAnimation>(book => (book.loop, book.framesPerSecond) = (false, 10));
        for (var i = 0; i < 8; i++) GameLoop.Step(0.06f);
        Assert.Equal(("star", 0, false), (image.spriteName, book.frameIndex, book.isPlaying));
        Assert.Equal((8, 4), (image.width, image.height));
        book.ResetToBeginning();
        Assert.Equal(("moon", true), (image.spriteName, book.isPlaying));
    }
}
