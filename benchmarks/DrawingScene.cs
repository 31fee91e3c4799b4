using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Trelm.Benchmarks;

/// <summary>
/// Prepares an off-screen window and a camera for the drawing benchmarks, and contains the direct OpenGL calls that their baselines share.
/// </summary>
static unsafe class DrawingScene
{
    /// <summary>Number of objects that the benchmarks draw.</summary>
    public const int Count = 1000;

    /// <summary>The OpenGL functions, for direct calls.</summary>
    public static GL Gl { get; private set; } = null!;

    /// <summary>The matrix that converts positions in the world to clip space.</summary>
    public static Matrix ViewProjection { get; private set; }

    /// <summary>The transforms of the objects, which stand in rows in front of the camera.</summary>
    public static Matrix[] Places { get; } = new Matrix[Count];

    /// <summary>Opens the window, unless it is already open, and starts a new scene that contains only a camera.</summary>
    public static void Open()
    {
        KeepMemory();
        if (Window.Main is null)
        {
            Window.OpenOffScreen(1280, 720);
            Graphics.Start();
        }
        // Each benchmark runs on a thread of its own, so this thread has to take over the engine and the window.
        MainThread.Claim();
        Window.Main!.Claim();
        // The previous benchmark may have switched the drawing off.
        Graphics.IsWatched = true;
        Gl = GlDevice.Current!.Gl;
        Scenes.Clear();
        // The previous benchmark may also have left settings, caches and the folders of its content in static fields, so reset them.
        App.EndRun();
        var camera = new GameObject("camera").Add<Camera>();
        camera.Transform.SetPlace(new(0f, 60f, -60f), Rotation.Euler(45f, 0f, 0f));
        ViewProjection = camera.Projection * camera.WorldToCamera;
        // The objects stand in rows of 40, and each is turned by another angle.
        for (var i = 0; i < Count; i++)
        {
            Vector3 position = new(i % 40 * 2f - 40f, 0f, i / 40 * 2f - 25f);
            Places[i] = Matrix.Place(position, Rotation.Euler(0f, i, 0f), Vector3.One);
        }
    }

    /// <summary>
    /// Makes the C library keep large memory blocks. By default it returns them to the system and requests them again in every frame, which
    /// would make the baselines look three times slower than they are.
    /// </summary>
    static void KeepMemory()
    {
        const int TrimThreshold = -1, MapThreshold = -3;
        if (!OperatingSystem.IsLinux()) return;
        mallopt(TrimThreshold, 1 << 30);
        mallopt(MapThreshold, 1 << 30);
    }

    [DllImport("libc")]
    static extern int mallopt(int parameter, int value);

    /// <summary>Releases the window, so that the thread of the next benchmark can use it.</summary>
    public static void Leave() => Window.Main!.Yield();

    /// <summary>
    /// Makes a tube with 2 x sides x rings triangles. The vertices form rings on top of each other, and triangles connect each ring with
    /// the next one.
    /// </summary>
    public static Mesh Tube(int sides, int rings)
    {
        var mesh = new Mesh();
        var positions = new List<Vector3>();
        var triangles = new List<int>();
        for (var ring = 0; ring <= rings; ring++)
            for (var side = 0; side <= sides; side++)
            {
                var angle = side * MathF.Tau / sides;
                positions.Add(new(MathF.Cos(angle) * 0.4f, 1.6f * ring / rings, MathF.Sin(angle) * 0.4f));
            }
        for (var ring = 0; ring < rings; ring++)
            for (var side = 0; side < sides; side++)
            {
                var lower = ring * (sides + 1) + side;
                var upper = lower + sides + 1;
                triangles.AddRange([lower, upper, lower + 1, lower + 1, upper, upper + 1]);
            }
        mesh.Positions.Set(positions);
        mesh.SetTriangles(triangles);
        return mesh;
    }

    /// <summary>Compiles and links an OpenGL program from the source texts of its two shaders.</summary>
    public static uint Program(string vertex, string fragment)
    {
        var program = Gl.CreateProgram();
        Attach(ShaderType.VertexShader, vertex);
        Attach(ShaderType.FragmentShader, fragment);
        Gl.LinkProgram(program);
        if (Gl.GetProgram(program, ProgramPropertyARB.LinkStatus) == 0) throw new InvalidOperationException(Gl.GetProgramInfoLog(program));
        return program;

        void Attach(ShaderType type, string text)
        {
            var shader = Gl.CreateShader(type);
            Gl.ShaderSource(shader, "#version 410 core\n" + text);
            Gl.CompileShader(shader);
            Gl.AttachShader(program, shader);
        }
    }

    /// <summary>Copies a mesh to new OpenGL buffers and returns their vertex array.</summary>
    public static uint Buffers(Mesh mesh)
    {
        var array = Gl.GenVertexArray();
        Gl.BindVertexArray(array);
        Gl.BindBuffer(BufferTargetARB.ArrayBuffer, Gl.GenBuffer());
        Gl.BufferData(BufferTargetARB.ArrayBuffer, mesh.Positions.Span, BufferUsageARB.StaticDraw);
        Gl.EnableVertexAttribArray(0);
        Gl.VertexAttribPointer(0, 3, VertexAttribPointerType.Float, false, 0, null);
        Gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, Gl.GenBuffer());
        Gl.BufferData(BufferTargetARB.ElementArrayBuffer, mesh.GetIndices(), BufferUsageARB.StaticDraw);
        return array;
    }

    /// <summary>Clears the screen and sets the OpenGL state that the loop of a baseline needs.</summary>
    public static void BeginBare(uint program, uint array)
    {
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
        Gl.Viewport(0, 0, 1280, 720);
        Gl.Enable(EnableCap.DepthTest);
        Gl.DepthMask(true);
        Gl.Enable(EnableCap.CullFace);
        Gl.ClearColor(0.19f, 0.3f, 0.47f, 0f);
        // Clear all colour channels, as the engine does. If one of them were masked, the driver would have to draw a rectangle instead.
        Gl.ColorMask(true, true, true, true);
        Gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);
        // From now on, leave the alpha channel of the window unchanged, like the engine.
        Gl.ColorMask(true, true, true, false);
        Gl.UseProgram(program);
        Gl.BindVertexArray(array);
        var matrix = ViewProjection;
        Gl.UniformMatrix4(Gl.GetUniformLocation(program, "vp"), 1, false, (float*)&matrix);
    }
}
