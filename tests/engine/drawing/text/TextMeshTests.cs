namespace Trelm.Engine.Tests;

public class TextMeshTests : DrawingTest
{
    [Fact]
    public void Text_stands_in_the_world_and_follows_its_changes()
    {
        AddCamera();
        var text = new GameObject("text").Add<TextMesh>();
        text.Font = SampleFonts.Sans;
        text.Text = "III";
        text.Size = 1.5f;
        text.Color = Color.Red;
        Assert.InRange(Painted(), 300, 3000);
        AssertColor(Color.Red, Pixel(Width / 2, Height / 2));

        var before = Painted();
        text.Text = "I";
        Assert.InRange(Painted(), before / 4, before / 2);
        text.Text = "";
        Assert.Equal(0, Painted());
    }

    [Fact]
    public void A_full_glyph_texture_changes_no_picture()
    {
        AddCamera();
        var text = new GameObject("text").Add<TextMesh>();
        text.Font = SampleFonts.Sans;
        text.Text = "Trelm";
        GameLoop.Step();
        var before = Shot(null).Pixels.ToArray();
        var texture = GlyphAtlas.Shared.Texture;
        for (var size = 100; ReferenceEquals(texture, GlyphAtlas.Shared.Texture); size++) SampleFonts.Sans.Warm("abcdefghijklmnopqrstuvwxyz", size);
        for (var frame = 0; frame < 3; frame++)
        {
            GameLoop.Step();
            Assert.Equal(before, Shot(null).Pixels);
        }
    }

    static int Painted()
    {
        GameLoop.Step();
        return Shot(null).GetPixels().Count(pixel => pixel.R > 0.5f);
    }
}
