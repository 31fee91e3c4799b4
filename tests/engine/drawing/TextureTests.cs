namespace Trelm.Engine.Tests;

public class TextureTests : DrawingTest
{
    static Material Textured(Texture? texture) => new(Shader.Find("Unlit/Texture")) { MainTexture = texture };

    static Texture2D Halves()
    {
        var texture = new Texture2D(2, 2) { Filter = TextureFilter.Point };
        texture.SetPixels([Color.Red, Color.Red, Color.Green, Color.Blue]);
        texture.Apply();
        return texture;
    }

    [Fact]
    public void The_bottom_row_comes_first_in_texels_files_targets_and_read_back()
    {
        AddCamera();
        var source = Halves();
        var decoded = Texture2D.Decode(source.EncodePng(), "halves.png", keepCopy: true)!;
        Assert.Equal(source.GetPixels(), decoded.GetPixels());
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
    public void A_destroyed_texture_reads_as_the_default()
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
    public void Each_format_shows_and_gives_back_what_was_written(TextureFormat format)
    {
        var written = format switch { TextureFormat.R8 => Color.Red, TextureFormat.Alpha8 => new(1f, 1f, 1f, 1f), _ => new Color(1f, 0f, 1f) };
        var texture = new Texture2D(5, 3, format, mips: true);
        texture.SetPixels(Enumerable.Repeat(written, 15).ToArray());
        texture.Apply(dropCopy: true);
        var target = new RenderTexture(5, 3);
        Graphics.Blit(texture, target);
        AssertColor(written, Shot(target).GetPixel(4, 2));
        AssertColor(written, texture.GetPixel(4, 2));

        // a part of a picture goes to its place and touches nothing else
        var copy = new Texture2D(7, 4, format);
        RenderTexture.Active = target;
        copy.ReadPixels(0, 0, 3, 2, x: 1, y: 2);
        RenderTexture.Active = null;
        AssertColor(written, copy.GetPixel(1, 2));
        AssertColor(written, copy.GetPixel(3, 3));
        Assert.Equal(new Texture2D(7, 4, format).GetPixel(0, 0), copy.GetPixel(4, 2));
        Assert.Equal(copy.GetPixel(4, 2), copy.GetPixel(0, 3));
    }

    [Fact]
    public void Mips_follow_whatever_was_drawn_into_a_target()
    {
        Assert.True(RenderTexture.Supports(TextureFormat.Rgba32));
        RenderTexture target = new(8, 8, mips: true), small = new(1, 1);
        // the same material each time, which needn't be applied anew for anything else
        var (look, square, commands) = (new Material(Shader.Find("Hidden/Copy")) { MainTexture = target }, Square(2f), new CommandBuffer());
        foreach (var color in (Color[])[Color.Red, Color.Green])
        {
            commands.Clear();
            commands.SetTarget(target);
            commands.ClearTarget(color);
            commands.SetTarget(small);
            commands.SetView(Matrix.Identity, Matrix.Identity);
            commands.DrawMesh(square, Matrix.Identity, look);
            Graphics.Execute(commands);
            AssertColor(color, Shot(small).GetPixel(0, 0));
        }
    }

    [Fact]
    public void A_blit_takes_a_part_and_the_master_limit_leaves_out_fine_mips()
    {
        var target = new RenderTexture(2, 2);
        Graphics.Blit(Halves(), target, scale: new Vector2(0.5f), offset: new Vector2(0.5f));
        AssertColor(Color.Blue, Shot(target).GetPixel(0, 0));

        var fine = new Texture2D(2, 2, mips: true) { Filter = TextureFilter.Point };
        fine.SetPixels([Color.Black, Color.White, Color.White, Color.Black]);
        fine.Apply();
        Texture.MasterLimit = 1;
        Graphics.Blit(fine, target);
        Texture.MasterLimit = 0;
        AssertColor(Color.Grey, Shot(target).GetPixel(0, 0));
    }

    [Fact]
    public void A_shader_reads_several_textures_that_arrive_with_the_draw()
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
        for (var frame = 0; frame < 2; frame++)
        {
            Graphics.DrawMesh(Square(), Matrix.Identity, material);
            GameLoop.Step();
            AssertColor(new(1f, 0f, 1f), Pixel(Width / 2, Height / 2));
        }
        Assert.Equal(1f, Pixel(2, 2).A);
    }

    [Fact]
    public void Temporary_targets_come_back_and_a_damaged_picture_gives_none()
    {
        var first = RenderTexture.GetTemporary(8, 8);
        RenderTexture.ReleaseTemporary(first);
        RenderTexture.ReleaseTemporary(first);
        Assert.Same(first, RenderTexture.GetTemporary(8, 8));
        Assert.NotSame(first, RenderTexture.GetTemporary(8, 8));

        Assert.Null(Texture2D.Decode([1, 2, 3], "broken.png"));
        Assert.Contains("broken.png", Assert.Single(Errors));
        Errors.Clear();
        var kept = Halves();
        Assert.False(kept.LoadImage([1, 2, 3]));
        Assert.Equal(2, kept.Width);
    }
}
