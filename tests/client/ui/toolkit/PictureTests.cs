using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>
/// Tests how pictures fill their rectangle. The test picture has three rows of coloured squares, which are named "abcd", "efgh" and "ijkl".
/// A square has 4 × 4 pixels in the texture, and 8 × 8 pixels on the screen. <see cref="RowsOnScreen"/> reads the screen back as letters.
/// </summary>
public sealed class PictureTests : DrawingTest
{
    const int Columns = 4, Rows = 3, Side = 4;

    /// <summary>
    /// Size of the text with which <see cref="RowsOnScreen"/> describes the screen. On the screen, each square is as large as 2 × 2
    /// letters.
    /// </summary>
    const int LetterColumns = Columns * 2, LetterRows = Rows * 2;

    readonly AtlasEntry entry = new() { name = "squares", width = Columns * Side, height = Rows * Side };
    readonly AtlasPicture picture;

    public PictureTests()
    {
        // One UI unit is one pixel of the screen.
        AddCamera(Height / 2f);
        // The picture is the upper half of the atlas texture. The lower half is white.
        var texture = new Texture2D(entry.width, entry.height * 2);
        for (var y = 0; y < texture.Height; y++)
        {
            for (var x = 0; x < texture.Width; x++)
            {
                // The rows of a texture count from the bottom, so those of its upper half begin at entry.height. The rows of the squares
                // count from the top.
                var isInPicture = y >= entry.height;
                texture.SetPixel(x, y, isInPicture ? ColorOf(x / Side, (texture.Height - 1 - y) / Side) : Color.White);
            }
        }
        texture.Apply();
        var panel = new GameObject("panel").Add<WidgetPanel>();
        picture = new GameObject("picture").Add<AtlasPicture>();
        picture.Transform.SetParent(panel.Transform, keepWorld: false);
        picture.pivot = PivotPoint.BottomLeft;
        picture.SetSize(entry.width * 2, entry.height * 2);
        picture.Transform.LocalPosition = default;
        picture.atlas = panel.Object.Add<PictureAtlas>(atlas =>
        {
            atlas.atlasMaterial = new(Shader.Find("Unlit/Texture")) { MainTexture = texture };
            atlas.entries = [entry];
        });
    }

    [Fact]
    public void Simple_picture_is_stretched_mirrored_and_cut_and_leaves_its_padding_free()
    {
        // The picture has the squares "abcd", "efgh" and "ijkl", one row below the other. The expected texts are the rows on the screen. In
        // them, each square covers 2 × 2 letters, and a dot is an empty place.
        Assert.Equal("aabbccdd aabbccdd eeffgghh eeffgghh iijjkkll iijjkkll", RowsOnScreen());
        picture.flip = PictureFlip.Horizontally;
        Assert.Equal("ddccbbaa ddccbbaa hhggffee hhggffee llkkjjii llkkjjii", RowsOnScreen());
        picture.flip = PictureFlip.Nothing;

        // Only the left half of the widget is drawn, and the whole picture is squeezed into it.
        picture.drawnPart = new(0f, 0f, 0.5f, 1f);
        Assert.Equal("abcd.... abcd.... efgh.... efgh.... ijkl.... ijkl....", RowsOnScreen());
        picture.drawnPart = new(0f, 0f, 1f, 1f);

        // The free space to the left of the picture is as wide as the picture, so half of the widget stays empty.
        entry.paddingLeft = entry.width;
        picture.FillAgain();
        Assert.Equal("....abcd ....abcd ....efgh ....efgh ....ijkl ....ijkl", RowsOnScreen());

        // Another picture of the atlas has only the four squares in the upper left corner.
        picture.atlas!.entries.Add(new() { name = "corner", width = 2 * Side, height = 2 * Side });
        picture.spriteName = "corner";
        Assert.Equal("aaaabbbb aaaabbbb aaaabbbb eeeeffff eeeeffff eeeeffff", RowsOnScreen());
    }

    [Fact]
    public void Sliced_picture_keeps_the_size_of_its_borders_and_can_hide_its_centre()
    {
        // The picture has the squares "abcd", "efgh" and "ijkl". Its right border is two squares wide, and the others are one.
        // So only the second column and the second row are stretched. All other squares keep their size, which is one letter on the screen.
        (entry.borderLeft, entry.borderRight, entry.borderTop, entry.borderBottom) = (Side, 2 * Side, Side, Side);
        picture.type = PictureFill.Sliced;
        Assert.Equal("abbbbbcd efffffgh efffffgh efffffgh efffffgh ijjjjjkl", RowsOnScreen());
        picture.centerPatch = PatchFill.Invisible;
        picture.FillAgain();
        Assert.Equal("abbbbbcd e.....gh e.....gh e.....gh e.....gh ijjjjjkl", RowsOnScreen());
    }

    [Fact]
    public void Tiles_are_cut_off_at_the_edge_of_the_picture()
    {
        // The picture with the squares "abcd", "efgh" and "ijkl" fits one and a half times into the width, and twice into the height.
        picture.type = PictureFill.Tiled;
        picture.width = entry.width * 3 / 2;
        Assert.Equal("abcdab.. efghef.. ijklij.. abcdab.. efghef.. ijklij..", RowsOnScreen());
    }

    [Fact]
    public void Filled_picture_grows_from_its_side_and_a_circular_one_clockwise_from_the_top()
    {
        // The picture has the squares "abcd", "efgh" and "ijkl". A quarter of its width is the first column, or the last one if inverted.
        // The expected texts are the rows on the screen. In them, each square covers 2 × 2 letters, and a dot is an empty place.
        (picture.type, picture.fillAmount) = (PictureFill.Filled, 0.25f);
        Assert.Equal("aa...... aa...... ee...... ee...... ii...... ii......", RowsOnScreen());
        picture.invert = true;
        Assert.Equal("......dd ......dd ......hh ......hh ......ll ......ll", RowsOnScreen());

        // Three eighths of a circle are the whole upper right quarter, and the half of the lower right one above its diagonal. The diagonal
        // goes down from the centre to the corner, so in the last three rows, 4, 2 and 1 letters are above it.
        (picture.invert, picture.fillDirection, picture.fillAmount) = (false, FillShape.Circle, 3f / 8f);
        Assert.Equal("....ccdd ....ccdd ....gghh ....gghh ......ll .......l", RowsOnScreen());
    }

    [Fact]
    public void Gradient_colours_the_upper_and_lower_vertices()
    {
        (picture.applyGradient, picture.gradientTop, picture.gradientBottom) = (true, Color.Red, Color.Blue);
        GameLoop.Step();
        // The first vertex of a quad is its lower left corner, and the second one its upper left corner.
        Assert.Equal((Color.Blue, Color.Red), (picture.geometry.cols[0], picture.geometry.cols[1]));

        // The colours of this atlas are already multiplied with their alpha, so the vertex colours have to be, too.
        picture.atlas!.premultipliedAlpha = true;
        picture.alpha = 0.5f;
        GameLoop.Step();
        Assert.Equal(new(0.5f, 0f, 0f, 0.5f), picture.geometry.cols[1]);
    }

    [Fact]
    public void Texture_without_an_atlas_can_show_a_part_of_itself()
    {
        var loose = new GameObject("loose").Add<TexturePicture>();
        loose.Transform.SetParent(picture.panel!.Transform, keepWorld: false);
        (loose.pivot, loose.mainTexture, loose.part) = (PivotPoint.BottomLeft, picture.mainTexture, new(0.5f, 0.5f, 0.5f, 0.5f));
        loose.SetSize(picture.width, picture.height);
        loose.Transform.LocalPosition = default;
        picture.Enabled = false;
        // The upper half of the texture has the squares "abcd", "efgh" and "ijkl". The widget shows the right half of them, and each of
        // these squares covers 4 × 2 letters of the expected rows.
        Assert.Equal("ccccdddd ccccdddd gggghhhh gggghhhh kkkkllll kkkkllll", RowsOnScreen());
    }

    [Fact]
    public void Animation_shows_the_pictures_with_its_prefix_in_order_and_keeps_the_last_one()
    {
        // The atlas lists step2 before step1.
        for (var i = 2; i > 0; i--) picture.atlas!.entries.Add(new() { name = "step" + i, width = Side, height = Side });
        picture.Object.Add<PictureAnimation>(static animation =>
        {
            animation.namePrefix = "step";
            animation.framesPerSecond = 10;
            animation.loop = false;
        });

        // A frame lasts 0.06 seconds, and each picture 0.1 seconds. So step2 appears in the second frame, and the animation then ends.
        var shown = new List<string>();
        for (var i = 0; i < 5; i++)
        {
            GameLoop.Step(0.06f);
            shown.Add(picture.spriteName);
        }
        Assert.Equal(["step1", "step2", "step2", "step2", "step2"], shown);
    }

    /// <summary>
    /// Draws a frame and returns its colours as letters, row by row from the top left. There is one letter for each 4 × 4 pixels. A dot
    /// means that nothing is drawn there.
    /// </summary>
    string RowsOnScreen()
    {
        GameLoop.Step();
        var shot = Shot(null);
        var rows = Enumerable.Range(0, LetterRows).Select(row =>
        {
            // The lower left corner of the widget lies at the centre of the screen, and y points up. The first row is the uppermost one.
            // For each letter, read the pixel in the middle.
            const int middle = Side / 2;
            var y = Height / 2 + (LetterRows - 1 - row) * Side + middle;
            var columns = Enumerable.Range(0, LetterColumns);
            return string.Concat(columns.Select(column => LetterOf(shot.GetPixel(Width / 2 + column * Side + middle, y))));
        });
        return string.Join(' ', rows);
    }

    /// <summary>
    /// Returns the letter of the most similar colour. Each square of the test picture has a letter from a to l and its own colour. A dot
    /// stands for black, and a question mark for white.
    /// </summary>
    static char LetterOf(Color seen) =>
        ".?abcdefghijkl".MinBy(letter => Vector4.DistanceSquared(seen with { A = 1f }, letter switch
        {
            '.' => Color.Black,
            '?' => Color.White,
            _ => ColorOf((letter - 'a') % Columns, (letter - 'a') / Columns),
        }));

    static Color ColorOf(int column, int row) => new(column / (Columns - 1f), row / (Rows - 1f), 0.5f);
}
