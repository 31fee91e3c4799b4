using Trelm.Engine.Tests;
using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public sealed class FileUtilTests : DrawingTest
{
    /// <summary>Creates a small texture. Its lower row is red, green and blue from the left, and its upper row is black.</summary>
    static Texture2D Stripes()
    {
        Texture2D texture = new(3, 2) { Filter = TextureFilter.Point };
        texture.SetPixels([Color.Red, Color.Green, Color.Blue, Color.Black, Color.Black, Color.Black]);
        texture.Apply();
        return texture;
    }

    [Fact]
    public void A_texture_or_a_part_of_it_is_saved_as_a_png_file()
    {
        // The texture has 3 x 2 pixels. The lower row is red, green and blue, and the upper row is black. The extension of the path is
        // replaced by that of PNG files.
        FileUtil.SaveImage(Folder + "/new/map.jpg", Stripes());
        var whole = FileUtil.LoadImage(Folder + "/new/map.png")!;
        Assert.Equal((Color.Red, Color.Black), (whole.GetPixel(0, 0), whole.GetPixel(2, 1)));

        // Save only the green pixel, in the middle of the lower row, and enlarge it to 4 x 4 pixels.
        var greenPart = Rect.FromEdges(1 / 3f, 0f, 2 / 3f, 0.5f);
        FileUtil.SaveImage(Folder + "/part", Stripes(), greenPart, savedWidth: 4, savedHeight: 4);
        var part = FileUtil.LoadImage(Folder + "/part.png")!;
        Assert.Equal(4, part.Width);
        AssertColor(Color.Green, part.GetPixel(1, 1));
        Assert.Null(FileUtil.LoadImage(Folder + "/none.png"));
    }

    [Fact]
    public void A_render_texture_is_saved_with_the_picture_that_was_drawn()
    {
        RenderTexture target = new(16, 16);
        Graphics.Blit(Stripes(), target);
        FileUtil.SaveImage(Folder + "/target.png", target);
        // To read the picture, SaveImage makes the target active. Afterwards, it must restore the previous state.
        Assert.Null(RenderTexture.Active);
        // The lower right corner of the picture is blue.
        AssertColor(Color.Blue, FileUtil.LoadImage(Folder + "/target.png")!.GetPixel(15, 0));
    }

    [Fact]
    public void A_binary_file_contains_only_the_given_number_of_bytes()
    {
        var path = Folder + "/data.bytes";
        // Without an array, no file is written.
        FileUtil.SaveBinary(path, null, size: 3);
        Assert.False(File.Exists(path));

        // The second call replaces the whole file.
        FileUtil.SaveBinary(path, [1, 2, 3, 4, 5], size: 5);
        FileUtil.SaveBinary(path, [9, 8, 7], size: 2);
        Assert.Equal([9, 8], File.ReadAllBytes(path));
    }

    [Fact]
    public void Paths_are_converted_without_looking_at_the_files()
    {
        // The folder of a file needs a separator on both sides. Otherwise, the result is the whole path.
        Assert.Equal(["b", "b"], new[] { "a/b/c.txt", "/b\\c" }.Select(FileUtil.GetPathFolderName));
        Assert.Equal(["c.txt", "b/c.txt"], new[] { "c.txt", "b/c.txt" }.Select(FileUtil.GetPathFolderName));

        // Upper and lower case count as equal. The folder "database" is not the folder "data".
        Assert.True(FileUtil.GetRelativePath("/DATA/x/y", "/data", out var relative));
        Assert.Equal("x/y", relative);
        Assert.False(FileUtil.GetRelativePath("/database/x", "/data", out relative));
        Assert.Null(relative);
        // The other overload also returns paths that lead out of the folder. Spaces stay as they are.
        Assert.Equal("../maps/a b.bytes", FileUtil.GetRelativePath("/data/maps/a b.bytes", "/data/city/"));

        // The data folder of the application stands for "Assets".
        Assert.Equal(App.DataPath + "/x.png", FileUtil.GetFullPathFromAssets("Assets/x.png"));
        // Despite its name, RelativeToAssets returns a full path. It only removes what stands before the data folder.
        Assert.Equal(App.DataPath + "/x.png", FileUtil.RelativeToAssets("file:" + App.DataPath + "/x.png"));
    }
}
