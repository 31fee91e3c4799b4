namespace Trelm.Engine;

/// <summary>Draws the scene as seen from the position of its object, along the object's forward axis.</summary>
public sealed class Camera : Component
{
    static readonly List<Camera> cameras = [];

    readonly List<(CameraMoment Moment, CommandBuffer Commands)> attached = [];
    readonly List<IImageEffect> effects = [];

    /// <summary>The projection matrix that was set, or null to compute it.</summary>
    Matrix? ownProjection;

    /// <summary>The aspect ratio that was set, or null to compute it.</summary>
    float? ownAspect;

    static Camera() => Graphics.Awake();

    /// <summary>Raised just before a camera draws. Changes that a listener makes to the camera apply to this picture already.</summary>
    public static event Action<Camera>? BeforeRender;

    /// <summary>Raised after a camera has drawn its picture, including image effects.</summary>
    public static event Action<Camera>? AfterRender;

    /// <summary>All enabled cameras, in the order in which they draw.</summary>
    public static IReadOnlyList<Camera> All => cameras;

    /// <summary>True when an enabled camera draws to the screen.</summary>
    internal static bool IsAnyOnScreen => cameras.Exists(static camera => camera.Target is null);

    /// <summary>The first enabled camera that is marked as the main one, or null when there is none.</summary>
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

    /// <summary>Vertical field of view in degrees.</summary>
    [Serialised] public float FieldOfView { get; set; } = 60f;

    /// <summary>True for a parallel projection, in which distant objects do not look smaller.</summary>
    [Serialised] public bool Orthographic { get; set; }

    /// <summary>Half the height of the area that an orthographic camera shows, in world units.</summary>
    [Serialised] public float OrthographicSize { get; set; } = 5f;

    /// <summary>Distance from which on objects are visible.</summary>
    [Serialised] public float Near { get; set; } = 0.3f;

    /// <summary>Distance up to which objects are visible.</summary>
    [Serialised] public float Far { get; set; } = 1000f;

    /// <summary>Bit mask of the layers that this camera draws.</summary>
    [Serialised] public int CullingMask { get; set; } = Layers.All;

    /// <summary>The part of the target that this camera draws to, in fractions from 0 to 1, measured from the bottom left.</summary>
    [Serialised] public Rect Viewport { get; set; } = new(0f, 0f, 1f, 1f);

    [Serialised] public ClearMode Clear { get; set; }

    /// <summary>The colour with which the camera clears its target.</summary>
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

    /// <summary>The texture that this camera draws to, or null for the screen.</summary>
    [Serialised]
    public RenderTexture? Target
    {
        // A destroyed object equals null, but operators such as ?? do not know that. So return a real null.
        get => field == null ? null : field;
        set;
    }

    /// <summary>
    /// A material that is used for every object instead of its own, or null. The drawing order still follows the objects' own materials.
    /// </summary>
    public Material? Replacement
    {
        // As in Target, return a real null for a destroyed object.
        get => field == null ? null : field;
        set;
    }

    /// <summary>Width of the picture divided by its height. Follows the size of <see cref="Area"/> until a value is set.</summary>
    public float Aspect
    {
        get => ownAspect ?? Area.Width / Math.Max(1f, Area.Height);
        set => ownAspect = value;
    }

    /// <summary>The part of the target that this camera draws to, in pixels from the bottom left.</summary>
    public Rect Area
    {
        get
        {
            var target = Target;
            float width = target is null ? Screen.Width : target.Width;
            float height = target is null ? Screen.Height : target.Height;
            return new(Viewport.X * width, Viewport.Y * height, Viewport.Width * width, Viewport.Height * height);
        }
    }

    /// <summary>Converts from world space to camera space, where the camera looks along -z.</summary>
    public Matrix WorldToCamera => Matrix.View(Transform.Position, Transform.Rotation);

    public Matrix CameraToWorld => WorldToCamera.Inverse();

    /// <summary>The projection matrix. It is computed from the camera's settings until another matrix is set.</summary>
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

    /// <summary>Makes <see cref="Aspect"/> follow the size of the picture again.</summary>
    public void ResetAspect() => ownAspect = null;

    /// <summary>
    /// Converts a point from the world to the viewport: x and y run from 0 to 1, z is the distance in front of the camera.
    /// </summary>
    public Vector3 WorldToViewport(Vector3 point)
    {
        var cameraPoint = WorldToCamera.Point(point);
        var clip = Projection * new Vector4(cameraPoint, 1f);
        // Dividing by w gives positions from -1 to 1 in the picture. For points exactly beside a perspective camera, w is 0. They are not
        // in the picture, so any result will do, but the division must not fail.
        var w = clip.W == 0f ? 1f : clip.W;
        return new(clip.X / w * 0.5f + 0.5f, clip.Y / w * 0.5f + 0.5f, -cameraPoint.Z);
    }

    /// <summary>Converts a point from the viewport to the world. The point's z is its distance in front of the camera.</summary>
    public Vector3 ViewportToWorld(Vector3 point)
    {
        var projection = Projection;
        // Find the point in clip space, and convert it back with the inverse projection. All points at the same distance have the same z
        // and w in clip space, so take these from a point in the middle of the picture.
        var clip = projection * new Vector4(0f, 0f, -point.Z, 1f);
        clip.X = (point.X * 2f - 1f) * clip.W;
        clip.Y = (point.Y * 2f - 1f) * clip.W;
        var cameraPoint = projection.Inverse() * clip;
        return CameraToWorld.Point(new(cameraPoint.X, cameraPoint.Y, -point.Z));
    }

    /// <summary>
    /// Converts a point from the world to pixels of the target, from its bottom left. z is the distance in front of the camera.
    /// </summary>
    public Vector3 WorldToScreen(Vector3 point) => ViewportToScreen(WorldToViewport(point));

    /// <summary>
    /// Converts a point from pixels of the target, from its bottom left, to the world. The point's z is its distance in front of the
    /// camera.
    /// </summary>
    public Vector3 ScreenToWorld(Vector3 point) => ViewportToWorld(ScreenToViewport(point));

    /// <summary>Converts a point from fractions of the viewport to pixels of the target. z stays the same.</summary>
    public Vector3 ViewportToScreen(Vector3 point)
    {
        var area = Area;
        return new(area.X + point.X * area.Width, area.Y + point.Y * area.Height, point.Z);
    }

    /// <summary>Converts a point from pixels of the target to fractions of the viewport. z stays the same.</summary>
    public Vector3 ScreenToViewport(Vector3 point)
    {
        var area = Area;
        return new((point.X - area.X) / area.Width, (point.Y - area.Y) / area.Height, point.Z);
    }

    /// <summary>Returns the ray that starts at the near plane and passes through a point of the viewport.</summary>
    public Ray ViewportToRay(Vector2 point)
    {
        var start = ViewportToWorld(new(point, Near));
        var next = ViewportToWorld(new(point, Near + 1f));
        return new(start, (next - start).Normalised());
    }

    /// <summary>Returns the ray that starts at the near plane and passes through a pixel of the target.</summary>
    public Ray ScreenToRay(Vector2 point)
    {
        var viewport = ScreenToViewport(new(point, 0f));
        return ViewportToRay(new(viewport.X, viewport.Y));
    }

    /// <summary>Runs the commands in every picture of this camera until they are detached.</summary>
    public void Attach(CameraMoment moment, CommandBuffer commands) => attached.Add((moment, commands));

    public void Detach(CameraMoment moment, CommandBuffer commands) => attached.Remove((moment, commands));

    /// <summary>
    /// Draws a picture now, even when the camera is disabled. While nobody can see the window, only cameras with a target texture draw,
    /// because their picture may be used later.
    /// </summary>
    public void Render()
    {
        // Check this before the event. A listener of the event may set Target, and a later check would then not stop the camera any more.
        if (Target is null && !Graphics.IsWatched) return;
        Raise(BeforeRender);
        Graphics.Draw(this);
        Raise(AfterRender);
    }

    /// <summary>Calls the listeners one by one, so that an exception in one of them stops neither the others nor the drawing.</summary>
    void Raise(Action<Camera>? listeners)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try { listener(this); }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }

    /// <summary>Runs the command buffers that are attached for this moment.</summary>
    internal void RunAttached(CameraMoment moment)
    {
        for (var i = 0; i < attached.Count; i++)
            if (attached[i].Moment == moment) Graphics.Execute(attached[i].Commands);
    }

    /// <summary>Returns the enabled image effects on this object. The next call reuses the list.</summary>
    internal List<IImageEffect> FindEffects()
    {
        effects.Clear();
        Object.GetAll(effects);
        effects.RemoveAll(static effect => effect is Component { IsLive: false });
        return effects;
    }

    /// <summary>Sorts the cameras by depth. Those with the same depth draw in the order of their creation.</summary>
    static void Sort() => cameras.Sort(static (a, b) => a.Depth != b.Depth ? a.Depth.CompareTo(b.Depth) : a.Id.CompareTo(b.Id));

    protected internal override void OnEnabled()
    {
        cameras.Add(this);
        Sort();
    }

    protected internal override void OnDisabled() => cameras.Remove(this);
}
