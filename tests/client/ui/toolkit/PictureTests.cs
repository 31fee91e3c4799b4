using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>A picture of twelve squares, "abcd", "efgh" and "ijkl", drawn twice as large as its four pixels to a square.</summary>
public sealed class PictureTests : DrawingTest
{
    const int Columns = 4, Rows = 3, Side = 4;

    readonly AtlasEntry entry = new() { name = "squares", width = Columns * Side, height = Rows * Side };
    readonly AtlasPicture picture;

    public PictureTests()
    {
        // one unit is one pixel
        AddCamera(Height / 2f);
        // below the picture, the atlas is white
        var texture = new Texture2D(entry.width, entry.height * 2);
        for (var y = 0; y < texture.Height; y++)
            for (var x = 0; x < texture.Width; x++) texture.SetPixel(x, y, y < entry.height ? Color.White : ColorOf(x / Side, (texture.Height - 1 - y) / Side));
        texture.Apply();
        var panel = new GameObject("panel").Add<WidgetPanel>();
        picture = new GameObject("picture").Add<AtlasPicture>();
        picture.Transform.SetParent(panel.Transform, keepWorld: false);
        picture.pivot = PivotPoint.BottomLeft;
        picture.SetSize(entry.width * 2, entry.height * 2);
        picture.Transform.LocalPosition = default;
        picture.atlas = panel.Object.Add<PictureAtlas>(atlas => (atlas.atlasMaterial, atlas.entries) = (new(Shader.Find("Unlit/Texture")) { MainTexture = texture }, [entry]));
    }

    [Fact]
    public void The_whole_is_stretched_flipped_and_keeps_its_empty_edge()
    {
        Assert.Equal("aabbccdd aabbccdd eeffgghh eeffgghh iijjkkll iijjkkll", Seen());
        picture.flip = PictureFlip.Horizontally;
        Assert.Equal("ddccbbaa ddccbbaa hhggffee hhggffee llkkjjii llkkjjii", Seen());
        picture.flip = PictureFlip.Nothing;
        picture.drawnPart = new(0f, 0f, 0.5f, 1f);
        Assert.Equal("abcd.... abcd.... efgh.... efgh.... ijkl.... ijkl....", Seen());
        picture.drawnPart = new(0f, 0f, 1f, 1f);
        entry.paddingLeft = entry.width;
        picture.FillAgain();
        Assert.Equal("....abcd ....abcd ....efgh ....efgh ....ijkl ....ijkl", Seen());
        picture.atlas!.entries.Add(new() { name = "corner", width = 2 * Side, height = 2 * Side });
        picture.spriteName = "corner";
        Assert.Equal("aaaabbbb aaaabbbb aaaabbbb eeeeffff eeeeffff eeeeffff", Seen());
    }

    [Fact]
    public void A_frame_keeps_its_borders_and_may_be_hollow()
    {
        (entry.borderLeft, entry.borderRight, entry.borderTop, entry.borderBottom) = (4, 8, 4, 4);
        picture.type = PictureFill.Sliced;
        Assert.Equal("abbbbbcd efffffgh efffffgh efffffgh efffffgh ijjjjjkl", Seen());
        picture.centerPatch = PatchFill.Invisible;
        picture.FillAgain();
        Assert.Equal("abbbbbcd e.....gh e.....gh e.....gh e.....gh ijjjjjkl", Seen());
    }

    [Fact]
    public void Tiles_end_with_the_picture()
    {
        picture.type = PictureFill.Tiled;
        picture.width = 24;
        Assert.Equal("abcdab.. efghef.. ijklij.. abcdab.. efghef.. ijklij..", Seen());
    }

    [Fact]
    public void A_bar_fills_from_its_side_and_a_dial_from_the_top()
    {
        (picture.type, picture.fillAmount) = (PictureFill.Filled, 0.25f);
        Assert.Equal("aa...... aa...... ee...... ee...... ii...... ii......", Seen());
        picture.invert = true;
        Assert.Equal("......dd ......dd ......hh ......hh ......ll ......ll", Seen());
        (picture.invert, picture.fillDirection, picture.fillAmount) = (false, FillShape.Circle, 3f / 8f);
        Assert.Equal("....ccdd ....ccdd ....gghh ....gghh ......ll .......l", Seen());
    }

    [Fact]
    public void A_gradient_runs_from_top_to_bottom()
    {
        (picture.applyGradient, picture.gradientTop, picture.gradientBottom) = (true, Color.Red, Color.Blue);
        GameLoop.Step();
        Assert.Equal((Color.Blue, Color.Red), (picture.geometry.cols[0], picture.geometry.cols[1]));
        // where the picture has its alpha in its colours, so has the tint
        (picture.atlas!.premultipliedAlpha, picture.alpha) = (true, 0.5f);
        GameLoop.Step();
        Assert.Equal(new(0.5f, 0f, 0f, 0.5f), picture.geometry.cols[1]);
    }

    [Fact]
    public void A_loose_texture_may_show_a_part()
    {
        var loose = new GameObject("loose").Add<TexturePicture>();
        loose.Transform.SetParent(picture.panel!.Transform, keepWorld: false);
        (loose.pivot, loose.mainTexture, loose.part) = (PivotPoint.BottomLeft, picture.mainTexture, new(0.5f, 0.5f, 0.5f, 0.5f));
        loose.SetSize(picture.width, picture.height);
        loose.Transform.LocalPosition = default;
        picture.Enabled = false;
        Assert.Equal("ccccdddd ccccdddd gggghhhh gggghhhh kkkkllll kkkkllll", Seen());
    }

    [Fact]
    public void A_flip_book_runs_through_the_pictures_of_its_name_and_may_end_on_the_last()
    {
        for (var i = 2; i > 0; i--) picture.atlas!.entries.Add(new() { name = "step" + i, width = Side, height = Side });
        picture.Object.Add<PictureAnimation>(static book => (book.namePrefix, book.framesPerSecond, book.loop) = ("step", 10, false));
        var shown = new List<string>();
        for (var i = 0; i < 5; i++)
        {
            GameLoop.Step(0.06f);
            shown.Add(picture.spriteName);
        }
        Assert.Equal(["step1", "step2", "step2", "step2", "step2"], shown);
    }

    /// <summary>What lies every four pixels, from the top left; a dot where nothing does.</summary>
    string Seen()
    {
        GameLoop.Step();
        var shot = Shot(null);
        return string.Join(' ', Enumerable.Range(0, Rows * 2).Select(row => string.Concat(Enumerable.Range(0, Columns * 2).Select(column =>
            LetterOf(shot.GetPixel(Width / 2 + column * Side + 2, Height / 2 + (Rows * 2 - 1 - row) * Side + 2))))));
    }

    static char LetterOf(Color seen) =>
        ".?abcdefghijkl".MinBy(letter => Vector4.DistanceSquared(seen with { A = 1f }, letter switch
        {
            '.' => Color.Black,
            '?' => Color.White,
            _ => ColorOf((letter - 'a') % Columns, (letter - 'a') / Columns),
        }));

    static Color ColorOf(int column, int row) => new(column / (Columns - 1f), row / (Rows - 1f), 0.5f);
}
