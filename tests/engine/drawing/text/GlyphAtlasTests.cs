namespace Trelm.Engine.Tests;

public class GlyphAtlasTests
{
    [Fact]
    public void Enlarging_the_atlas_keeps_all_glyphs_and_the_old_texture()
    {
        var atlas = new GlyphAtlas(firstSize: 64, largestSize: 256);
        var letter = Glyph('A');
        var before = Picture(atlas, letter);
        var old = atlas.Texture;
        // The glyph has almost opaque texels, so it was really drawn.
        Assert.Contains(before, value => value > 200);

        // Add glyphs until the atlas needs a larger texture.
        for (var c = 'a'; atlas.Texture == old; c++) atlas.Find(Glyph(c), pixels: 20);
        Assert.Equal(2 * 64, atlas.Texture.Width);
        Assert.True(old.IsAlive());
        Assert.Equal(before, Picture(atlas, letter));
    }

    [Fact]
    public void Full_atlas_starts_again_with_the_requested_glyph_only()
    {
        var atlas = new GlyphAtlas(firstSize: 64, largestSize: 64);
        var before = Picture(atlas, Glyph('A'));
        var changes = 0;
        void Count() => changes++;
        GlyphAtlas.Moved += Count;
        // Add glyphs until the atlas is full. It already has its largest size, so it has to be emptied.
        for (var c = 'a'; changes == 0; c++) atlas.Find(Glyph(c), pixels: 20);
        GlyphAtlas.Moved -= Count;
        Assert.Equal(1, atlas.Count);
        Assert.Equal(before, Picture(atlas, Glyph('A')));
    }

    [Fact]
    public void Glyphs_are_drawn_smaller_when_the_visible_text_does_not_fit_into_the_atlas()
    {
        var atlas = new GlyphAtlas(firstSize: 64, largestSize: 64);
        // A texture of 64 x 64 texels has no space for 26 letters of 40 pixels.
        var letters = Enumerable.Range('A', 26).Select(c => Glyph((char)c)).ToList();
        // Draw all letters again and again, until all of them stay in the same texture.
        Texture2D texture;
        do
        {
            texture = atlas.Texture;
            foreach (var letter in letters) atlas.Find(letter, pixels: 40);
        }
        while (atlas.Texture != texture);
        // All letters fit now, because the atlas has drawn them with fewer pixels. But in a text, they are as large as before. The unit of
        // Place is the font size, and a capital letter is about 0.7 high. The transparent border of a small picture adds to this.
        Assert.All(letters, letter => Assert.InRange(atlas.Find(letter, pixels: 40).Place.Height, 0.7f, 1.5f));
        Assert.Same(texture, atlas.Texture);
    }

    [Fact]
    public void Spaces_have_no_picture() => Assert.True(GlyphAtlas.Shared.Find(Glyph(' '), pixels: 20).IsEmpty);

    /// <summary>Returns the glyph of a character in the regular font.</summary>
    static GlyphId Glyph(char character)
    {
        var layout = new TextLayout();
        layout.Read(SampleFonts.Sans, [character]);
        layout.Arrange(20f);
        layout.Place(0f);
        return layout.Glyphs[0].Id;
    }

    /// <summary>Returns the texels of a glyph with a size of 20 pixels.</summary>
    static byte[] Picture(GlyphAtlas atlas, GlyphId id)
    {
        var uv = atlas.Find(id, pixels: 20).Uv;
        var texture = atlas.Texture;
        var x = (int)(uv.X * texture.Width);
        var y = (int)(uv.Y * texture.Height);
        var width = (int)(uv.Width * texture.Width);
        var height = (int)(uv.Height * texture.Height);
        var picture = new byte[width * height];
        for (var row = 0; row < height; row++)
        {
            var source = texture.Pixels.Slice((y + row) * texture.Width + x, width);
            source.CopyTo(picture.AsSpan(row * width));
        }
        return picture;
    }
}
