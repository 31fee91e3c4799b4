namespace Trelm.Engine.Tests;

public class TextureTests : DrawingTest
{
    static Material Textured(Texture? texture) => new(Shader.Find("Unlit/Texture")) { MainTexture = texture };

    /// <summary>Creates a texture with a red bottom row, and a green and a blue texel in the top row.</summary>
    static Texture2D Halves()
    {
        var texture = new Texture2D(2, 2) { Filter = TextureFilter.Point };
        texture.SetPixels([Color.Red, Color.Red, Color.Green, Color.Blue]);
        texture.Apply();
        return texture;
    }

    [Fact]
    public void Row_0_is_the_bottom_row_in_textures_files_and_render_targets()
    {
        AddCamera();
        // The bottom row is red. The top row is green on the left and blue on the right.
        var source = Halves();
        var decoded = Texture2D.Decode(source.EncodePng(), "halves.png", keepCopy: true)!;
        Assert.Equal(source.GetPixels(), decoded.GetPixels());
        // Skia counts the rows of the file from the top, and calls this green "lime".
        using (var skia = SkiaSharp.SKBitmap.Decode(source.EncodePng())) Assert.Equal(SkiaSharp.SKColors.Lime, skia.GetPixel(0, 0));

        var target = new RenderTexture(2, 2);
        Graphics.Blit(source, target);
        Assert.Equal(source.GetPixels(), Shot(target).GetPixels());

        target.Filter = TextureFilter.Point;
        Graphics.DrawMesh(Square(2f), Matrix.Identity, Textured(target));
        GameLoop.Step();
        AssertColor(Color.Red, Pixel(Width / 2 - 20, Height / 2 - 20));
        AssertColor(Color.Green, Pixel(Width / 2 - 20, Height / 2 + 20));
        AssertColor(Color.Blue, Pixel(Width / 2 + 20, Height / 2 + 20));
    }

    [Fact]
    public void Shaders_read_their_default_texture_instead_of_a_destroyed_one()
    {
        AddCamera();
        var texture = Halves();
        var material = Textured(texture);
        EngineObject.DestroyNow(texture);
        Graphics.DrawMesh(Square(), Matrix.Identity, material);
        GameLoop.Step();
        AssertColor(Color.White, Pixel(Width / 2, Height / 2));
        Assert.Null(material.MainTexture);
    }

    [Theory]
    [InlineData(TextureFormat.Rgba32)]
    [InlineData(TextureFormat.Rgb24)]
    [InlineData(TextureFormat.Rgb565)]
    [InlineData(TextureFormat.Argb1555)]
    [InlineData(TextureFormat.RgbaHalf)]
    [InlineData(TextureFormat.RgbaFloat)]
    [InlineData(TextureFormat.R8)]
    [InlineData(TextureFormat.Alpha8)]
    public void Texture_of_each_format_shows_and_returns_the_written_colours(TextureFormat format)
    {
        // Formats with a single channel can only store a part of the colour.
        var written = format switch
        {
            TextureFormat.R8 => Color.Red,
            TextureFormat.Alpha8 => new(1f, 1f, 1f, 1f),
            _ => new Color(1f, 0f, 1f),
        };
        var texture = new Texture2D(5, 3, format, mips: true);
        texture.SetPixels(Enumerable.Repeat(written, 5 * 3).ToArray());
        texture.Apply(dropCopy: true);
        var target = new RenderTexture(5, 3);
        Graphics.Blit(texture, target);
        AssertColor(written, Shot(target).GetPixel(4, 2));
        AssertColor(written, texture.GetPixel(4, 2));

        // Read 3 x 2 pixels to the position (1, 2). This changes only the texels from (1, 2) to (3, 3).
        var copy = new Texture2D(7, 4, format);
        RenderTexture.Active = target;
        copy.ReadPixels(0, 0, 3, 2, x: 1, y: 2);
        RenderTexture.Active = null;
        AssertColor(written, copy.GetPixel(1, 2));
        AssertColor(written, copy.GetPixel(3, 3));
        // Beside this area, the texture still has the colour of a new one.
        Assert.Equal(new Texture2D(7, 4, format).GetPixel(0, 0), copy.GetPixel(4, 2));
        Assert.Equal(copy.GetPixel(4, 2), copy.GetPixel(0, 3));
    }

    [Fact]
    public void Mipmaps_of_a_render_texture_are_updated_after_drawing_to_it()
    {
        Assert.True(RenderTexture.Supports(TextureFormat.Rgba32));
        RenderTexture target = new(8, 8, mips: true), small = new(1, 1);
        // A material that has not changed is not applied again, unless the mipmaps of its texture are out of date. So use the same material
        // for both colours: the second one only appears if drawing to the target has made its mipmaps out of date.
        var material = new Material(Shader.Find("Hidden/Copy")) { MainTexture = target };
        var square = Square(2f);
        var commands = new CommandBuffer();
        foreach (var color in (Color[])[Color.Red, Color.Green])
        {
            commands.Clear();
            commands.SetTarget(target);
            commands.ClearTarget(color);
            commands.SetTarget(small);
            commands.SetView(Matrix.Identity, Matrix.Identity);
            commands.DrawMesh(square, Matrix.Identity, material);
            Graphics.Execute(commands);
            // The small target has a single pixel, so it shows the smallest mip level.
            AssertColor(color, Shot(small).GetPixel(0, 0));
        }
    }

    [Fact]
    public void Blit_copies_a_part_and_leaves_out_the_skipped_mip_levels()
    {
        var target = new RenderTexture(2, 2);
        // This part is the top right quarter, which is the blue texel.
        Graphics.Blit(Halves(), target, scale: new Vector2(0.5f), offset: new Vector2(0.5f));
        AssertColor(Color.Blue, Shot(target).GetPixel(0, 0));

        // The second mip level has a single texel with the average colour.
        var checkered = new Texture2D(2, 2, mips: true) { Filter = TextureFilter.Point };
        checkered.SetPixels([Color.Black, Color.White, Color.White, Color.Black]);
        checkered.Apply();
        Texture.SkippedMipLevels = 1;
        Graphics.Blit(checkered, target);
        Texture.SkippedMipLevels = 0;
        AssertColor(Color.Grey, Shot(target).GetPixel(0, 0));
    }

    [Fact]
    public void Shader_can_read_several_textures_that_the_same_draw_uploads()
    {
        AddCamera();
        var material = new Material(Shader.Load("""
            { "name": "Test/Two" }
            #vertex
            void main() { gl_Position = toClip(position); }
            #fragment
            uniform sampler2D _First, _Second;
            void main() { result = texture(_First, vec2(0.5)) + texture(_Second, vec2(0.5)); }
            """u8, "two.shader"));
        Texture2D Plain(Color color)
        {
            var texture = new Texture2D(1, 1);
            texture.SetPixel(0, 0, color);
            texture.Apply();
            return texture;
        }
        material.SetTexture("_First", Plain(Color.Red));
        material.SetTexture("_Second", Plain(Color.Blue));
        // The first frame uploads both textures, and the second one uses them again.
        for (var frame = 0; frame < 2; frame++)
        {
            Graphics.DrawMesh(Square(), Matrix.Identity, material);
            GameLoop.Step();
            AssertColor(new(1f, 0f, 1f), Pixel(Width / 2, Height / 2));
        }
        // Independently of the textures, the screen is opaque where nothing was drawn.
        Assert.Equal(1f, Pixel(2, 2).A);
    }

    [Fact]
    public void Released_temporary_textures_are_reused_and_damaged_pictures_are_refused()
    {
        var first = RenderTexture.GetTemporary(8, 8);
        RenderTexture.ReleaseTemporary(first);
        RenderTexture.ReleaseTemporary(first);
        // The texture was released twice, but only one user gets it.
        Assert.Same(first, RenderTexture.GetTemporary(8, 8));
        Assert.NotSame(first, RenderTexture.GetTemporary(8, 8));

        Assert.Null(Texture2D.Decode([1, 2, 3], "broken.png"));
        Assert.Contains("broken.png", Assert.Single(Errors));
        Errors.Clear();
        // A damaged picture leaves the texture as it was.
        var kept = Halves();
        Assert.False(kept.LoadImage([1, 2, 3]));
        Assert.Equal(2, kept.Width);
    }
}
