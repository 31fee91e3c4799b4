using Trelm.Tests;

namespace Trelm.Engine.Tests;

/// <summary>Base of tests that look at pixels: one off-screen window for the whole run, an empty scene for each test, and no error in the log.</summary>
public abstract class DrawingTest : RunTest
{
    public const int Width = 128, Height = 96;

    static readonly Window window = Open();

    protected DrawingTest() => window.Claim();

    protected static Color Pixel(int x, int y) => Shot(null).GetPixel(x, y);

    /// <summary>The picture in a target, or that on the screen.</summary>
    protected static Texture2D Shot(RenderTexture? target)
    {
        var before = RenderTexture.Active;
        RenderTexture.Active = target;
        var picture = target is null ? new Texture2D(Width, Height) : new(target.Width, target.Height);
        picture.ReadPixels(0, 0, picture.Width, picture.Height);
        RenderTexture.Active = before;
        return picture;
    }

    /// <summary>Saves what is on the screen as a file to look at.</summary>
    protected static void Save(string path) => File.WriteAllBytes(path, Shot(null).EncodePng());

    /// <summary>Colours are equal as far as eight bits tell.</summary>
    protected static void AssertColor(Color expected, Color seen)
    {
        var difference = Vector4.Abs((Vector4)expected - seen);
        Assert.True(MathF.Max(MathF.Max(difference.X, difference.Y), difference.Z) < 0.012f, $"expected {expected}, saw {seen}");
    }

    protected static Camera AddCamera(float size = 1f)
    {
        var camera = new GameObject("camera").Add<Camera>();
        camera.Transform.Position = new(0f, 0f, -10f);
        camera.Orthographic = true;
        camera.OrthographicSize = size;
        camera.Background = Color.Black;
        return camera;
    }

    /// <summary>A square in the xy plane that faces a camera looking along +z.</summary>
    protected static Mesh Square(float size = 1f)
    {
        var half = size / 2f;
        var mesh = new Mesh { Name = "square" };
        mesh.Positions.Set([new(-half, -half, 0f), new(-half, half, 0f), new(half, half, 0f), new(half, -half, 0f)]);
        mesh.Uv0.Set((ReadOnlySpan<Vector2>)[new(0f, 0f), new(0f, 1f), new(1f, 1f), new(1f, 0f)]);
        mesh.SetTriangles([0, 1, 2, 0, 2, 3]);
        return mesh;
    }

    protected static Material Plain(Color color) => new(Shader.Find("Unlit/Color")) { Color = color };

    protected static PropertyBlock Colored(Color color)
    {
        var block = new PropertyBlock();
        block.SetColor("_Color", color);
        return block;
    }

    protected override void OnLogged(string text, string trace, LogKind kind)
    {
        if (kind != LogKind.Warning) base.OnLogged(text + trace, trace, kind);
    }

    /// <summary>A test that provokes errors empties their list; one that resizes the window leaves that to this.</summary>
    public override void Dispose()
    {
        base.Dispose();
        if ((window.Width, window.Height) != (Width, Height)) window.Resize(Width, Height);
        window.Yield();
        Assert.True(Errors.Count == 0, string.Join("\n", Errors));
        GC.SuppressFinalize(this);
    }

    static Window Open()
    {
        var window = Window.OpenOffScreen(Width, Height, debug: true);
        Graphics.Start();
        return window;
    }
}
