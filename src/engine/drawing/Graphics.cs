namespace Trelm.Engine;

/// <summary>
/// Draws all cameras in every frame, and accepts draws that last for one frame. Without a window, all methods can be called but draw
/// nothing.
/// </summary>
public static class Graphics
{
    /// <summary>The draws that were requested for this frame only.</summary>
    static readonly DrawList frameDraws = new();

    /// <summary>Everything that the current camera has to draw.</summary>
    static readonly DrawList cameraDraws = new();
    static readonly DrawJoiner joiner = new();
    static readonly List<IRenderSource> sources = [];
    static CurrentTarget? currentTarget;

    /// <summary>True while a camera draws its picture.</summary>
    static bool isDrawing;

    static Graphics() => GameLoop.Add(FramePhase.Render, DrawFrame);

    /// <summary>
    /// Does nothing itself. Calling it runs the static constructor, which adds the drawing to the game loop. Without this call by the
    /// cameras, nothing would be drawn in a program that uses no other member of this class.
    /// </summary>
    internal static void Awake() { }

    /// <summary>True when there is a window to draw to.</summary>
    public static bool IsAvailable => GlDevice.Current is not null;

    public static string DeviceName => GlDevice.Current?.Name ?? "";
    public static string DeviceVendor => GlDevice.Current?.Vendor ?? "";
    public static string DeviceVersion => GlDevice.Current?.Version ?? "";

    /// <summary>Version of the shading language GLSL.</summary>
    public static string ShaderLevel => GlDevice.Current?.ShaderLevel ?? "";

    /// <summary>Memory of the graphics card in megabytes, or 0 when the driver does not report it.</summary>
    public static int DeviceMemory => GlDevice.Current?.Memory ?? 0;
    public static int MaxTextureSize => GlDevice.Current?.MaxTextureSize ?? 0;

    /// <summary>True when many copies of a mesh can be drawn with one call. All drivers that the engine runs on can do this.</summary>
    public static bool SupportsInstancing { get; set; } = true;

    /// <summary>
    /// False while nobody can see the picture, for example because the window is minimised. Cameras then do not draw to the screen, but
    /// everything else continues.
    /// </summary>
    public static bool IsWatched { get => field && Window.Main is not { IsHidden: true }; set; } = true;

    /// <summary>Number of the last frame in which <see cref="IsWatched"/> was true.</summary>
    internal static int LastWatchedFrame { get; private set; }

    /// <summary>The render target in use, or null when nothing can be drawn.</summary>
    static CurrentTarget? Current => IsAvailable ? currentTarget : null;

    /// <summary>Opens the graphics device of the main window. Before this, nothing is drawn.</summary>
    public static void Start()
    {
        GlDevice.Open();
        currentTarget = new(GlDevice.Current!);
    }

    public static void Stop()
    {
        currentTarget = null;
        GlDevice.Close();
    }

    /// <summary>Draws a mesh in this frame only. The mesh is always drawn, even when it is outside of the camera's view.</summary>
    /// <param name="place">Converts from the space of the mesh to world space.</param>
    /// <param name="camera">The only camera that draws the mesh, or null for all cameras. Its culling mask must include the layer.</param>
    public static void DrawMesh(Mesh mesh, in Matrix place, Material material, int layer = 0, Camera? camera = null, int subMesh = 0,
        PropertyBlock? block = null)
    {
        MainThread.Check();
        frameDraws.Add(mesh, place, material, block, subMesh);
        frameDraws.Last.Layer = layer;
        frameDraws.Last.Camera = camera;
    }

    /// <summary>Draws a mesh once for each matrix, in this frame only. Arrays in the block give each instance its own values.</summary>
    public static void DrawInstances(Mesh mesh, ReadOnlySpan<Matrix> places, Material material, PropertyBlock? block = null, int layer = 0,
        Camera? camera = null, int subMesh = 0)
    {
        MainThread.Check();
        if (places.IsEmpty) return;
        frameDraws.AddInstances(mesh, places, material, block, subMesh);
        frameDraws.Last.Layer = layer;
        frameDraws.Last.Camera = camera;
    }

    /// <summary>
    /// Runs recorded commands now. During a camera's drawing they start with its target and view, at other times with the active render
    /// target.
    /// </summary>
    public static void Execute(CommandBuffer commands)
    {
        MainThread.Check();
        if (Current is not { } current) return;
        if (!isDrawing)
        {
            current.SetTarget(RenderTexture.Active);
            // Until the commands set a view, all positions count as positions in clip space.
            current.SetView(Matrix.Identity, Matrix.Identity);
        }
        commands.Run(current);
    }

    /// <summary>
    /// Copies a texture to a whole render target, or to the screen when the target is null, optionally through a material.
    /// </summary>
    public static void Blit(Texture source, RenderTexture? target, Material? material = null, int pass = -1)
    {
        if (source != null) Current?.Copy(source, target, material, pass);
    }

    /// <summary>
    /// Copies a part of a texture to a whole render target. In texture coordinates, the part starts at <paramref name="offset"/> and has
    /// the size <paramref name="scale"/>.
    /// </summary>
    public static void Blit(Texture source, RenderTexture? target, Vector2 scale, Vector2 offset)
    {
        var part = new Vector4(scale, offset.X, offset.Y);
        if (source != null) Current?.Copy(source, target, material: null, Engine.Draw.AllPasses, scaleOffset: part);
    }

    /// <summary>
    /// Copies the pixels of the active render target to a texture. Nothing is scaled: the bottom left corners of both coincide.
    /// </summary>
    public static void CopyActive(RenderTexture target) => GlDevice.Current?.CopyTarget(RenderTexture.Active, target);

    /// <summary>Clears the colour of the active target, its depth, or both.</summary>
    public static void Clear(Color? color, bool depth = true)
    {
        if (Current is not { } current) return;
        var stateBefore = current.Now;
        current.SetTarget(RenderTexture.Active);
        current.Clear(color, depth);
        current.Restore(stateBefore);
    }

    /// <summary>Lets an object add draws to the pictures of all cameras from now on.</summary>
    public static void AddSource(IRenderSource source) => sources.Add(source);

    /// <summary>
    /// Draws the picture of one camera, including its command buffers and image effects. With image effects, the camera draws to a
    /// temporary texture, from which the effects then make the picture in the real target.
    /// </summary>
    internal static void Draw(Camera camera)
    {
        if (Current is not { } current) return;
        var stateBefore = current.Now;
        var activeBefore = RenderTexture.Active;
        var target = camera.Target;
        var effects = camera.FindEffects();
        var canvas = effects.Count == 0 ? target : BorrowCopy(target);
        isDrawing = true;
        try
        {
            RenderTexture.Active = canvas;
            SetUpView(current, camera, canvas);
            Gather(camera);
            camera.RunAttached(CameraMoment.BeforeOpaque);
            // Each call of Paint draws one or more of the sorted draws, and moves "next" past them.
            var next = 0;
            while (next < cameraDraws.Count && cameraDraws.IsOpaque(next)) Paint(current, camera, ref next);
            camera.RunAttached(CameraMoment.AfterOpaque);
            while (next < cameraDraws.Count) Paint(current, camera, ref next);
            camera.RunAttached(CameraMoment.AfterAll);
        }
        finally
        {
            // Restore everything even after an exception, so that the other cameras can still draw.
            cameraDraws.Clear();
            isDrawing = false;
            // This also releases the temporary texture.
            if (effects.Count > 0) RunEffects(effects, canvas!, target);
            RenderTexture.Active = activeBefore;
            current.Restore(stateBefore);
        }
    }

    /// <summary>Sets the target, viewport and matrices of a camera, and clears the viewport.</summary>
    static void SetUpView(CurrentTarget current, Camera camera, RenderTexture? canvas)
    {
        var area = camera.Area;
        var x = (int)MathF.Round(area.X);
        var y = (int)MathF.Round(area.Y);
        var width = (int)MathF.Round(area.Width);
        var height = (int)MathF.Round(area.Height);
        current.SetTarget(canvas, needsDepth: true);
        current.SetViewport(canvas, x, y, width, height);

        // The fourth value tells shaders whether the camera is orthographic.
        var eye = new Vector4(camera.Transform.Position, camera.Orthographic ? 1f : 0f);
        current.SetView(camera.WorldToCamera, camera.Projection, eye);

        if (camera.Clear == ClearMode.Nothing) return;
        Color? background = camera.Clear == ClearMode.ColorAndDepth ? camera.Background : null;
        current.Clear(background, depth: true);
    }

    /// <summary>Draws the next of the sorted draws, together with similar ones that follow it, and moves the position past them.</summary>
    static void Paint(CurrentTarget current, Camera camera, ref int position)
    {
        var draw = joiner.Take(cameraDraws, ref position);
        if (camera.Replacement is { } replacement) draw.Material = replacement;
        current.Paint(draw);
    }

    /// <summary>Draws the pictures of all cameras. Called by the game loop in every frame.</summary>
    static void DrawFrame()
    {
        if (GlDevice.Current is { IsLost: true })
        {
            Log.Error("The graphics driver was reset, and all textures and meshes are lost. Start the game again.");
            // Without the device, the rest of this method draws nothing.
            Stop();
            App.Quit();
        }
        GlDevice.Current?.Begin();
        // While nobody can see the window, nothing is drawn to the screen. Renderers that were visible in the last watched frame then still
        // count as visible.
        if (IsWatched) LastWatchedFrame = Clock.Frame;
        // Make the window black when no camera draws to it. Otherwise, it would show whatever was in the memory of the graphics card.
        if (!Camera.IsAnyOnScreen) Clear(Color.Black);
        // Loop by index, because the event handlers of one camera may enable or disable others.
        for (var i = 0; i < Camera.All.Count; i++)
        {
            try { Camera.All[i].Render(); }
            catch (Exception exception) { Log.Exception(exception); }
        }
        frameDraws.Clear();
        RenderTexture.TrimTemporary();
        // Go back to the screen, whatever was drawn last.
        Current?.SetTarget(null);
    }

    /// <summary>Fills <see cref="cameraDraws"/> with everything that a camera has to draw, and sorts it.</summary>
    static void Gather(Camera camera)
    {
        cameraDraws.Clear();
        for (var i = 0; i < frameDraws.Count; i++)
        {
            ref readonly var draw = ref frameDraws[i];
            var isInMask = (camera.CullingMask & 1 << draw.Layer) != 0;
            if (!isInMask) continue;
            if (draw.Camera is null || draw.Camera == camera) cameraDraws.Add(draw);
        }
        Renderer.CollectAll(camera, cameraDraws);
        foreach (var source in sources)
        {
            try { source.Collect(camera, cameraDraws); }
            catch (Exception exception) { Log.Exception(exception); }
        }
        cameraDraws.Sort(camera.Transform.Position, camera.Transform.Forward);
    }

    /// <summary>
    /// Returns a temporary texture with the size and content of the target. The content is needed because a camera may draw on top of what
    /// earlier cameras have drawn.
    /// </summary>
    static RenderTexture BorrowCopy(RenderTexture? target)
    {
        var canvas = target is null
            ? RenderTexture.GetTemporary(Screen.Width, Screen.Height, depthBits: 24)
            : RenderTexture.GetTemporary(target.Width, target.Height, depthBits: 24, target.Format);
        GlDevice.Current!.CopyTarget(target, canvas);
        return canvas;
    }

    /// <summary>
    /// Runs the effects one after another. Each reads the picture of the previous one and draws to a new temporary texture. The last one
    /// draws to the target of the camera. Releases <paramref name="canvas"/>, which contains the picture for the first effect.
    /// </summary>
    static void RunEffects(List<IImageEffect> effects, RenderTexture canvas, RenderTexture? target)
    {
        for (var i = 0; i < effects.Count; i++)
        {
            var isLast = i == effects.Count - 1;
            var next = isLast ? target : RenderTexture.GetTemporary(canvas.Width, canvas.Height, depthBits: 24, canvas.Format);
            try { effects[i].OnImage(canvas, next); }
            catch (Exception exception) { Log.Exception(exception); }
            RenderTexture.ReleaseTemporary(canvas);
            canvas = next!;
        }
    }
}
