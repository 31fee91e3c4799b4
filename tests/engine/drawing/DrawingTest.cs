using Trelm.Tests;

namespace Trelm.Engine.Tests;

/// <summary>
/// Base class of tests that check pixels. All tests share one off-screen window, and each starts with an empty scene. A test fails when it
/// leaves errors in the log.
/// </summary>
public abstract class DrawingTest : RunTest
{
    public const int Width = 128, Height = 96;

    /// <summary>Pixels on the screen for each world unit, when the camera of <see cref="AddCamera"/> has its default size.</summary>
    const float PixelsPerUnit = Height / 2;

    static readonly Window window = Open();

    protected DrawingTest() => window.Claim();

    /// <summary>Returns the colour of a pixel on the screen, counted from the bottom left.</summary>
    protected static Color Pixel(int x, int y) => Shot(null).GetPixel(x, y);

    /// <summary>
    /// Returns the colour with which the camera of <see cref="AddCamera"/> shows a point of the xy plane. The point (0, 0) is in the middle
    /// of the screen.
    /// </summary>
    protected static Color PixelAt(float x, float y) => Pixel(Width / 2 + (int)(x * PixelsPerUnit), Height / 2 + (int)(y * PixelsPerUnit));

    /// <summary>Returns a copy of the picture in a target, or of the screen when the target is null.</summary>
    protected static Texture2D Shot(RenderTexture? target)
    {
        var before = RenderTexture.Active;
        RenderTexture.Active = target;
        var picture = target is null ? new Texture2D(Width, Height) : new(target.Width, target.Height);
        picture.ReadPixels(0, 0, picture.Width, picture.Height);
        RenderTexture.Active = before;
        return picture;
    }

    /// <summary>Saves a screenshot as a PNG file, for looking at the picture of a failing test.</summary>
    protected static void Save(string path) => File.WriteAllBytes(path, Shot(null).EncodePng());

    /// <summary>Checks that two colours are equal, apart from the rounding to eight bits per channel. Alpha is not compared.</summary>
    protected static void AssertColor(Color expected, Color actual)
    {
        var difference = Vector4.Abs((Vector4)expected - actual);
        var largest = MathF.Max(MathF.Max(difference.X, difference.Y), difference.Z);
        Assert.True(largest < 0.012f, $"expected {expected}, but the colour is {actual}");
    }

    /// <summary>
    /// Adds an orthographic camera that looks along +z to the origin. The screen shows twice <paramref name="size"/> in height, so with the
    /// default size a world unit has 48 pixels.
    /// </summary>
    protected static Camera AddCamera(float size = 1f)
    {
        var camera = new GameObject("camera").Add<Camera>();
        camera.Transform.Position = new(0f, 0f, -10f);
        camera.Orthographic = true;
        camera.OrthographicSize = size;
        camera.Background = Color.Black;
        return camera;
    }

    /// <summary>Creates a square in the xy plane that faces a camera looking along +z.</summary>
    protected static Mesh Square(float size = 1f)
    {
        var half = size / 2f;
        var mesh = new Mesh { Name = "square" };
        mesh.Positions.Set([new(-half, -half, 0f), new(-half, half, 0f), new(half, half, 0f), new(half, -half, 0f)]);
        mesh.Uv0.Set((ReadOnlySpan<Vector2>)[new(0f, 0f), new(0f, 1f), new(1f, 1f), new(1f, 0f)]);
        mesh.SetTriangles([0, 1, 2, 0, 2, 3]);
        return mesh;
    }

    /// <summary>Creates an opaque material that shows one colour without light.</summary>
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

    /// <summary>
    /// Restores the window and checks that the test has left no errors. A test that provokes errors has to clear
    /// <see cref="RunTest.Errors"/>.
    /// </summary>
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
