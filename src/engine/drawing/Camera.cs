namespace Trelm.Engine;

/// <summary>An eye in the scene: looks along its object's forward axis and draws what its mask lets through.</summary>
public sealed class Camera : Component
{
    static readonly List<Camera> cameras = [];

    readonly List<(CameraMoment Moment, CommandBuffer Commands)> attached = [];
    readonly List<IImageEffect> effects = [];
    Matrix? ownProjection;
    float? ownAspect;

    static Camera() => Graphics.Awake();

    /// <summary>Runs for every camera just before it draws; what it changes of the camera counts for this picture.</summary>
    public static event Action<Camera>? BeforeRender;

    /// <summary>Runs for every camera once its picture is complete.</summary>
    public static event Action<Camera>? AfterRender;

    /// <summary>All live cameras in the order of drawing.</summary>
    public static IReadOnlyList<Camera> All => cameras;

    /// <summary>The first live camera marked as the main one; null where there is none.</summary>
    public static Camera? Main
    {
        get
        {
            foreach (var camera in cameras)
                if (camera.IsMain) return camera;
            return null;
        }
    }

    [Serialised] public bool IsMain { get; set; }

    /// <summary>Vertical, in degrees.</summary>
    [Serialised] public float FieldOfView { get; set; } = 60f;

    [Serialised] public bool Orthographic { get; set; }

    /// <summary>Half the height that an orthographic camera sees, in world units.</summary>
    [Serialised] public float OrthographicSize { get; set; } = 5f;

    [Serialised] public float Near { get; set; } = 0.3f;
    [Serialised] public float Far { get; set; } = 1000f;

    /// <summary>A bit for each layer that it sees.</summary>
    [Serialised] public int CullingMask { get; set; } = Layers.All;

    /// <summary>The part of the target that it fills, 0 to 1 from the bottom left.</summary>
    [Serialised] public Rect Viewport { get; set; } = new(0f, 0f, 1f, 1f);

    [Serialised] public ClearMode Clear { get; set; }
    [Serialised] public Color Background { get; set; } = new(0.19f, 0.3f, 0.47f, 0f);

    /// <summary>Cameras with a lower value draw first.</summary>
    [Serialised]
    public float Depth
    {
        get;
        set
        {
            field = value;
            Sort();
        }
    }

    /// <summary>Null is the screen.</summary>
    [Serialised]
    public RenderTexture? Target
    {
        get => field == null ? null : field;
        set;
    }

    /// <summary>Draws everything in sight instead of its own materials; the order stays.</summary>
    public Material? Replacement
    {
        get => field == null ? null : field;
        set;
    }

    /// <summary>Width of the picture divided by its height; follows the target until it is set.</summary>
    public float Aspect
    {
        get => ownAspect ?? Area.Width / Math.Max(1f, Area.Height);
        set => ownAspect = value;
    }

    /// <summary>The part of the target that it fills, in pixels.</summary>
    public Rect Area
    {
        get
        {
            var target = Target;
            float width = target is null ? Screen.Width : target.Width, height = target is null ? Screen.Height : target.Height;
            return new(Viewport.X * width, Viewport.Y * height, Viewport.Width * width, Viewport.Height * height);
        }
    }

    /// <summary>From the world into camera space, which looks along -z.</summary>
    public Matrix WorldToCamera => Matrix.View(Transform.Position, Transform.Rotation);

    public Matrix CameraToWorld => WorldToCamera.Inverse();

    /// <summary>Made from field of view, size and aspect until another is set.</summary>
    public Matrix Projection
    {
        get
        {
            if (ownProjection is { } own) return own;
            if (!Orthographic) return Matrix.Perspective(FieldOfView, Aspect, Near, Far);
            var width = OrthographicSize * Aspect;
            return Matrix.Orthographic(-width, width, -OrthographicSize, OrthographicSize, Near, Far);
        }
        set => ownProjection = value;
    }

    public void ResetAspect() => ownAspect = null;

    /// <summary>From the world to 0..1 in the picture; z is the distance in front of the camera.</summary>
    public Vector3 WorldToViewport(Vector3 point)
    {
        var seen = WorldToCamera.Point(point);
        var clip = Projection * new Vector4(seen, 1f);
        var w = clip.W == 0f ? 1f : clip.W;
        return new(clip.X / w * 0.5f + 0.5f, clip.Y / w * 0.5f + 0.5f, -seen.Z);
    }

    /// <summary>The world point at a distance in front of the camera.</summary>
    public Vector3 ViewportToWorld(Vector3 point)
    {
        var projection = Projection;
        // the depth in clip space of that distance, then the way back through the projection
        var clip = projection * new Vector4(0f, 0f, -point.Z, 1f);
        var unprojected = projection.Inverse() * new Vector4((point.X * 2f - 1f) * clip.W, (point.Y * 2f - 1f) * clip.W, clip.Z, clip.W);
        return CameraToWorld.Point(new(unprojected.X, unprojected.Y, -point.Z));
    }

    /// <summary>From the world to pixels of the target, from its bottom left.</summary>
    public Vector3 WorldToScreen(Vector3 point) => ViewportToScreen(WorldToViewport(point));

    public Vector3 ScreenToWorld(Vector3 point) => ViewportToWorld(ScreenToViewport(point));

    public Vector3 ViewportToScreen(Vector3 point)
    {
        var area = Area;
        return new(area.X + point.X * area.Width, area.Y + point.Y * area.Height, point.Z);
    }

    public Vector3 ScreenToViewport(Vector3 point)
    {
        var area = Area;
        return new((point.X - area.X) / area.Width, (point.Y - area.Y) / area.Height, point.Z);
    }

    /// <summary>From the near plane through a point of the picture.</summary>
    public Ray ViewportToRay(Vector2 point)
    {
        var start = ViewportToWorld(new(point, Near));
        return new(start, (ViewportToWorld(new(point, Near + 1f)) - start).Normalised());
    }

    public Ray ScreenToRay(Vector2 point)
    {
        var viewport = ScreenToViewport(new(point, 0f));
        return ViewportToRay(new(viewport.X, viewport.Y));
    }

    /// <summary>Runs the commands in every picture of this camera until they are taken away.</summary>
    public void Attach(CameraMoment moment, CommandBuffer commands) => attached.Add((moment, commands));

    public void Detach(CameraMoment moment, CommandBuffer commands) => attached.Remove((moment, commands));

    /// <summary>Draws a picture now, also while the camera is switched off. One that fills a texture does so for later, too, when nobody looks.</summary>
    public void Render()
    {
        // before the event, which may lead the picture through a texture to the screen
        if (Target is null && !Graphics.IsWatched) return;
        Tell(BeforeRender);
        Graphics.Draw(this);
        Tell(AfterRender);
    }

    /// <summary>A listener that fails costs neither the others nor the picture.</summary>
    void Tell(Action<Camera>? listeners)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try { listener(this); }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }

    internal void RunAttached(CameraMoment moment)
    {
        for (var i = 0; i < attached.Count; i++)
            if (attached[i].Moment == moment) Graphics.Execute(attached[i].Commands);
    }

    internal List<IImageEffect> FindEffects()
    {
        effects.Clear();
        Object.GetAll(effects);
        effects.RemoveAll(static effect => effect is Component { IsLive: false });
        return effects;
    }

    static void Sort() => cameras.Sort(static (a, b) => a.Depth != b.Depth ? a.Depth.CompareTo(b.Depth) : a.Id.CompareTo(b.Id));

    protected internal override void OnEnabled()
    {
        cameras.Add(this);
        Sort();
    }

    protected internal override void OnDisabled() => cameras.Remove(this);
}
