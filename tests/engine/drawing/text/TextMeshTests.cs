namespace Trelm.Engine.Tests;

public class TextMeshTests : DrawingTest
{
    [Fact]
    public void Text_in_the_world_is_drawn_again_after_a_change()
    {
        AddCamera();
        var text = new GameObject("text").Add<TextMesh>();
        text.Font = SampleFonts.Sans;
        text.Text = "III";
        text.Size = 1.5f;
        text.Color = Color.Red;
        // The letters are visible, and the second one is in the middle of the screen.
        Assert.InRange(CountRedPixels(), 300, 3000);
        AssertColor(Color.Red, Pixel(Width / 2, Height / 2));

        var before = CountRedPixels();
        text.Text = "I";
        // One letter has about a third of the pixels of three.
        Assert.InRange(CountRedPixels(), before / 4, before / 2);
        text.Text = "";
        Assert.Equal(0, CountRedPixels());
    }

    [Fact]
    public void Text_looks_the_same_after_the_atlas_has_changed_its_texture()
    {
        AddCamera();
        var text = new GameObject("text").Add<TextMesh>();
        text.Font = SampleFonts.Sans;
        text.Text = "Trelm";
        GameLoop.Step();
        var before = Shot(null).Pixels.ToArray();
        var texture = GlyphAtlas.Shared.Texture;
        // Add glyphs until the atlas is full and moves to another texture.
        for (var size = 100; ReferenceEquals(texture, GlyphAtlas.Shared.Texture); size++)
            SampleFonts.Sans.PreloadGlyphs("abcdefghijklmnopqrstuvwxyz", size);
        for (var frame = 0; frame < 3; frame++)
        {
            GameLoop.Step();
            Assert.Equal(before, Shot(null).Pixels);
        }
    }

    /// <summary>Draws a frame and returns how many pixels of it are red.</summary>
    static int CountRedPixels()
    {
        GameLoop.Step();
        return Shot(null).GetPixels().Count(pixel => pixel.R > 0.5f);
    }
}
