namespace Trelm.Engine;

/// <summary>Draws every camera once a frame, and takes draws that live for one frame. Without a window all of it runs, but nothing is drawn.</summary>
public static class Graphics
{
    static readonly DrawList frameDraws = new(), picture = new();
    static readonly DrawJoiner joiner = new();
    static readonly List<IRenderSource> sources = [];
    static CurrentTarget? opened;
    static bool isDrawing;

    static Graphics() => GameLoop.Add(FramePhase.Render, DrawFrame);

    /// <summary>Cameras work from the first one on, also where nobody else has touched this class.</summary>
    internal static void Awake() { }

    public static bool IsAvailable => GlDevice.Current is not null;

    public static string DeviceName => GlDevice.Current?.Name ?? "";
    public static string DeviceVendor => GlDevice.Current?.Vendor ?? "";
    public static string DeviceVersion => GlDevice.Current?.Version ?? "";

    /// <summary>The version of the shading language.</summary>
    public static string ShaderLevel => GlDevice.Current?.ShaderLevel ?? "";

    /// <summary>Megabytes on the card; 0 where the driver does not tell.</summary>
    public static int DeviceMemory => GlDevice.Current?.Memory ?? 0;
    public static int MaxTextureSize => GlDevice.Current?.MaxTextureSize ?? 0;

    /// <summary>Whether many copies of a mesh can be drawn at once; every driver that gives us a context can.</summary>
    public static bool SupportsInstancing { get; set; } = true;

    /// <summary>Off while nobody looks, as at a minimised window: no camera draws to the screen, all else goes on.</summary>
    public static bool IsWatched { get => field && Window.Main is not { IsHidden: true }; set; } = true;

    /// <summary>The frame of the last picture for which somebody looked.</summary>
    internal static int WatchedIn { get; private set; }

    static CurrentTarget? Current => IsAvailable ? opened : null;

    /// <summary>Starts to draw through the open window.</summary>
    public static void Start()
    {
        GlDevice.Open();
        opened = new(GlDevice.Current!);
    }

    public static void Stop()
    {
        opened = null;
        GlDevice.Close();
    }

    /// <summary>Draws a mesh in this frame's pictures; it is never left out for being out of sight.</summary>
    /// <param name="camera">The only one that sees it; null for all whose mask holds the layer.</param>
    public static void DrawMesh(Mesh mesh, in Matrix place, Material material, int layer = 0, Camera? camera = null, int subMesh = 0, PropertyBlock? block = null)
    {
        MainThread.Check();
        frameDraws.Add(mesh, place, material, block, subMesh);
        (frameDraws.Last.Layer, frameDraws.Last.Camera) = (layer, camera);
    }

    /// <summary>Draws a mesh once for each placement; arrays of the block give each instance its own values.</summary>
    public static void DrawInstances(Mesh mesh, ReadOnlySpan<Matrix> places, Material material, PropertyBlock? block = null, int layer = 0, Camera? camera = null, int subMesh = 0)
    {
        MainThread.Check();
        if (places.IsEmpty) return;
        frameDraws.AddInstances(mesh, places, material, block, subMesh);
        (frameDraws.Last.Layer, frameDraws.Last.Camera) = (layer, camera);
    }

    /// <summary>Runs recorded commands now; they start at the active target.</summary>
    public static void Execute(CommandBuffer commands)
    {
        MainThread.Check();
        if (Current is not { } current) return;
        if (!isDrawing)
        {
            current.SetTarget(RenderTexture.Active);
            current.SetView(Matrix.Identity, Matrix.Identity);
        }
        commands.Run(current);
    }

    /// <summary>Fills a target, or the screen with null, from a texture, through a material if there is one.</summary>
    public static void Blit(Texture source, RenderTexture? target, Material? material = null, int pass = -1)
    {
        if (source != null) Current?.Copy(source, target, material, pass);
    }

    /// <summary>Fills a target from a part of a texture.</summary>
    public static void Blit(Texture source, RenderTexture? target, Vector2 scale, Vector2 offset)
    {
        if (source != null) Current?.Copy(source, target, null, -1, new(scale, offset.X, offset.Y));
    }

    /// <summary>Copies what has been drawn into the active target, pixel by pixel from its bottom left.</summary>
    public static void CopyActive(RenderTexture target) => GlDevice.Current?.CopyFrame(RenderTexture.Active, target);

    /// <summary>Clears the active target.</summary>
    public static void Clear(Color? color, bool depth = true)
    {
        if (Current is not { } current) return;
        var before = current.Now;
        current.SetTarget(RenderTexture.Active);
        current.Clear(color, depth);
        current.Restore(before);
    }

    public static void AddSource(IRenderSource source) => sources.Add(source);

    /// <summary>Draws one camera's picture.</summary>
    internal static void Draw(Camera camera)
    {
        if (Current is not { } current) return;
        var before = current.Now;
        var activeBefore = RenderTexture.Active;
        var target = camera.Target;
        var effects = camera.FindEffects();
        var canvas = effects.Count == 0 ? target : Borrow(target);
        isDrawing = true;
        try
        {
            RenderTexture.Active = canvas;
            var area = camera.Area;
            current.SetTarget(canvas, needsDepth: true);
            current.SetViewport(canvas, (int)MathF.Round(area.X), (int)MathF.Round(area.Y), (int)MathF.Round(area.Width), (int)MathF.Round(area.Height));
            current.SetView(camera.WorldToCamera, camera.Projection, new(camera.Transform.Position, camera.Orthographic ? 1f : 0f));
            if (camera.Clear != ClearMode.Nothing) current.Clear(camera.Clear == ClearMode.ColorAndDepth ? camera.Background : null, depth: true);
            Gather(camera);
            camera.RunAttached(CameraMoment.BeforeOpaque);
            var next = 0;
            while (next < picture.Count && picture.IsOpaque(next)) Paint(current, camera, ref next);
            camera.RunAttached(CameraMoment.AfterOpaque);
            while (next < picture.Count) Paint(current, camera, ref next);
            camera.RunAttached(CameraMoment.AfterAll);
        }
        finally
        {
            picture.Clear();
            isDrawing = false;
            if (effects.Count > 0) RunEffects(effects, canvas!, target);
            RenderTexture.Active = activeBefore;
            current.Restore(before);
        }
    }

    static void Paint(CurrentTarget current, Camera camera, ref int place)
    {
        var draw = joiner.Take(picture, ref place);
        if (camera.Replacement is { } replacement) draw.Material = replacement;
        current.Paint(draw);
    }

    static void DrawFrame()
    {
        if (GlDevice.Current is { IsLost: true })
        {
            Log.Error("The graphics card was reset and has forgotten every picture. Start the program again.");
            Stop();
            App.Quit();
        }
        GlDevice.Current?.Begin();
        if (IsWatched) WatchedIn = Clock.Frame;
        // a camera may be switched by the events of another
        for (var i = 0; i < Camera.All.Count; i++)
        {
            try { Camera.All[i].Render(); }
            catch (Exception exception) { Log.Exception(exception); }
        }
        frameDraws.Clear();
        RenderTexture.TrimTemporary();
        Current?.SetTarget(null);
    }

    static void Gather(Camera camera)
    {
        picture.Clear();
        for (var i = 0; i < frameDraws.Count; i++)
        {
            ref readonly var draw = ref frameDraws[i];
            if ((camera.CullingMask & 1 << draw.Layer) != 0 && (draw.Camera is null || draw.Camera == camera)) picture.Add(draw);
        }
        Renderer.CollectAll(camera, picture);
        foreach (var source in sources)
        {
            try { source.Collect(camera, picture); }
            catch (Exception exception) { Log.Exception(exception); }
        }
        picture.Sort(camera.Transform.Position, camera.Transform.Forward);
    }

    /// <summary>A texture like the target, holding what is in it: a camera may draw over the pictures of others.</summary>
    static RenderTexture Borrow(RenderTexture? target)
    {
        var canvas = target is null
            ? RenderTexture.GetTemporary(Screen.Width, Screen.Height, 24)
            : RenderTexture.GetTemporary(target.Width, target.Height, 24, target.Format);
        GlDevice.Current!.CopyFrame(target, canvas);
        return canvas;
    }

    static void RunEffects(List<IImageEffect> effects, RenderTexture canvas, RenderTexture? target)
    {
        for (var i = 0; i < effects.Count; i++)
        {
            var next = i == effects.Count - 1 ? target : RenderTexture.GetTemporary(canvas.Width, canvas.Height, 24, canvas.Format);
            try { effects[i].OnImage(canvas, next); }
            catch (Exception exception) { Log.Exception(exception); }
            RenderTexture.ReleaseTemporary(canvas);
            canvas = next!;
        }
    }
}
