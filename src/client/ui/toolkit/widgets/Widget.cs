namespace Trelm.UI;

/// <summary>Something drawn by a panel: a rectangle with a size, a depth and quads of its own making.</summary>
public class Widget : AnchoredRect
{
    [Serialised("width")] protected int mWidth = 100;
    [Serialised("height")] protected int mHeight = 100;
    [Serialised("depth")] protected int mDepth;
    [Serialised("color")] protected Color mColor = Color.White;
    [Serialised("pivot")] protected PivotPoint mPivot = PivotPoint.Center;
    [Serialised("drawnPart")] protected Vector4 mDrawnPart = new(0f, 0f, 1f, 1f);

    /// <summary>Keeps the object's box collider as large as the widget.</summary>
    public bool fitsCollider;

    public readonly WidgetQuads geometry = new();

    /// <summary>May edit the quads right after they were filled: widget, index of the first new vertex, vertices, uvs, colours.</summary>
    [NonSerialized] public Action<Widget, int, List<Vector3>, List<Vector2>, List<Color>>? onFilled;

    /// <summary>May change the material that the widget is drawn with, once a frame. The widget then shares it with no other.</summary>
    public Action<Material>? onDraw
    {
        get;
        set
        {
            if (field is null != value is null) panel?.content.BuildAgain();
            field = value;
        }
    }

    /// <summary>Called after the widget has taken another size.</summary>
    [NonSerialized] public Action? onChange;

    internal int idxInWidgetList = -1;
    internal int treeLevel;

    bool changed = true, initialised;
    int movedAt = -1, placedAt = -1;

    /// <summary>The panel that draws this widget; none while it is disabled or has no panel above.</summary>
    public WidgetPanel? panel { get; internal set; }

    public WidgetBatch? batch { get; internal set; }

    [Exposed]
    public int width
    {
        get => mWidth;
        set => SetSize(value, mHeight);
    }

    [Exposed]
    public int height
    {
        get => mHeight;
        set => SetSize(mWidth, value);
    }

    /// <summary>Order within the panel: greater lies in front.</summary>
    [Exposed]
    public int depth
    {
        get => mDepth;
        set
        {
            if (mDepth == value) return;
            mDepth = value;
            panel?.content.SortAgain();
        }
    }

    [Exposed]
    public Color color
    {
        get => mColor;
        set
        {
            if (mColor == value) return;
            var otherAlpha = mColor.A != value.A;
            mColor = value;
            if (otherAlpha) InvalidateAlpha();
            FillAgain();
        }
    }

    [Exposed]
    public override float alpha
    {
        get => mColor.A;
        set => color = mColor with { A = value };
    }

    /// <summary>Changing it moves the transform, so that the rectangle stays where it is.</summary>
    public PivotPoint pivot
    {
        get => mPivot;
        set
        {
            if (mPivot == value) return;
            var before = localRect;
            mPivot = value;
            var after = localRect;
            Transform.LocalPosition += Vector3.Transform(new Vector3(before.X - after.X, before.Y - after.Y, 0f) * Transform.LocalScale, Transform.LocalRotation);
            FillAgain();
            if (fitsCollider) FitCollider();
        }
    }

    /// <summary>The drawn share of the rectangle: left, bottom, right, top, each 0 to 1.</summary>
    public Vector4 drawnPart
    {
        get => mDrawnPart;
        set
        {
            if (mDrawnPart == value) return;
            mDrawnPart = value;
            FillAgain();
        }
    }

    /// <summary>Where the pivot lies in the rectangle: 0, 0.5 or 1 from the left and from the bottom.</summary>
    public Vector2 pivotOffset => new((int)mPivot % 3 * 0.5f, 1f - (int)mPivot / 3 * 0.5f);

    public override Rect localRect
    {
        get
        {
            var offset = pivotOffset;
            return new(-offset.X * mWidth, -offset.Y * mHeight, mWidth, mHeight);
        }
    }

    public Vector3 localCenter => new(localRect.Center, 0f);

    /// <summary>Where the quads go in the widget's own space: left, bottom, right, top.</summary>
    public virtual Vector4 drawingDimensions
    {
        get
        {
            var rect = localRect;
            return new(
                rect.X + rect.Width * mDrawnPart.X, rect.Y + rect.Height * mDrawnPart.Y,
                rect.X + rect.Width * mDrawnPart.Z, rect.Y + rect.Height * mDrawnPart.W);
        }
    }

    public virtual Material? material { get => null; set { } }
    public virtual Texture? mainTexture { get => material is { } own ? own.MainTexture : null; set { } }
    public virtual Shader? shader { get => material is { } own ? own.Shader : null; set { } }

    public virtual int minWidth => 2;
    public virtual int minHeight => 2;

    /// <summary>Borders that stretch less than the middle: left, bottom, right, top.</summary>
    public virtual Vector4 border { get => default; set { } }

    /// <summary>1 for pictures and 0 for texts: tells the shared shader which texture a vertex reads.</summary>
    public virtual float GetBatchFlag() => 0f;
    public virtual bool IsBatch() => false;

    /// <summary>Takes part in the order only: whoever draws it reads the queue from its batch.</summary>
    public virtual bool IsOnlySortRenderQueue => false;
    public virtual bool IsAdaptClipShader => true;
    public virtual Material? trailMaterial => null;

    public bool isVisible => GetShownAlpha() > 0.001f;
    public bool isChanged => changed;

    /// <summary>Negative sizes become the least size.</summary>
    public void SetSize(int newWidth, int newHeight)
    {
        newWidth = Math.Max(newWidth, minWidth);
        newHeight = Math.Max(newHeight, minHeight);
        if (newWidth == mWidth && newHeight == mHeight) return;
        mWidth = newWidth;
        mHeight = newHeight;
        sizeVersion++;
        FillAgain();
        if (fitsCollider) FitCollider();
        // who asked for the size has more to do, whatever becomes of the listeners
        try { onChange?.Invoke(); }
        catch (Exception exception) { Log.Exception(exception); }
    }

    /// <summary>Fills the quads anew before the next picture.</summary>
    public virtual void FillAgain() => changed = true;

    /// <summary>Leaves the panel and joins the nearest: material or texture are no longer those of the batch, or another panel has come between.</summary>
    public void Rejoin()
    {
        LeavePanel();
        JoinPanel();
    }

    public void LeavePanel()
    {
        panel?.content.Remove(this);
        changed = true;
    }

    public void JoinPanel()
    {
        if (panel != null || !IsLive) return;
        WidgetPanel? found = null;
        treeLevel = 0;
        for (var at = Transform; at is not null; at = at.Parent)
        {
            treeLevel++;
            if (found is null && at.Get<WidgetPanel>() is { IsLive: true } above) found = above;
        }
        found?.content.Add(this);
    }

    /// <summary>Moves to whole pixels.</summary>
    public virtual void MakePixelPerfect()
    {
        var at = Transform.LocalPosition;
        Transform.LocalPosition = new(MathF.Round(at.X), MathF.Round(at.Y), MathF.Round(at.Z));
    }

    /// <summary>Lets the widget be touched: its object gets a box collider that stays as large as the widget.</summary>
    public void AddCollider()
    {
        Object.GetOrAdd<BoxCollider>();
        fitsCollider = true;
        FitCollider();
    }

    /// <summary>Fits the object's box collider to the widget.</summary>
    public void FitCollider()
    {
        if (Get<BoxCollider>() is not { } box) return;
        var region = localRect;
        box.Center = new(region.Center, 0f);
        box.Size = new(region.Width, region.Height, 1f);
    }

    /// <summary>Once, before the first start.</summary>
    protected virtual void OnInit() { }

    /// <summary>Every frame, after the anchors.</summary>
    protected virtual void OnUpdate() { }

    /// <summary>Appends quads of four vertices: left bottom, left top, right top, right bottom.</summary>
    public virtual void OnFill(List<Vector3> verts, List<Vector2> uvs, List<Color> cols) { }

    /// <summary>The panel has built its batches again.</summary>
    public virtual void OnPanelRebuild() { }

    protected override void OnStarted() => Initialise();

    protected override void OnEnabled()
    {
        base.OnEnabled();
        changed = true;
        JoinPanel();
    }

    protected override void OnDisabled()
    {
        panel?.content.Remove(this);
        base.OnDisabled();
    }

    protected override void OnParentChanged()
    {
        base.OnParentChanged();
        if (IsLive) Rejoin();
    }

    protected override void OnAlphaChanged() => changed = true;

    protected override void SetEdges(float left, float right, float bottom, float top)
    {
        var offset = pivotOffset;
        var scale = Transform.LocalScale;
        SetSize(
            (int)MathF.Floor((right - left) / Unit(scale.X) + 0.5f),
            (int)MathF.Floor((top - bottom) / Unit(scale.Y) + 0.5f));
        Transform.LocalPosition = new(
            MathF.Round(left + (right - left) * offset.X), MathF.Round(bottom + (top - bottom) * offset.Y), Transform.LocalPosition.Z);

        static float Unit(float scale) => scale == 0f ? 1f : scale;
    }

    internal void RunUpdate()
    {
        // one that fails must not stop the others
        try
        {
            if (!initialised) Initialise();
            OnUpdate();
        }
        catch (Exception exception) { Log.Exception(exception); }
    }

    void FillAnew()
    {
        geometry.Clear();
        if (!isVisible) return;
        try { OnFill(geometry.verts, geometry.uvs, geometry.cols); }
        catch (Exception exception)
        {
            geometry.Clear();
            Log.Exception(exception);
        }
    }

    void Initialise()
    {
        if (initialised) return;
        initialised = true;
        if (fitsCollider) FitCollider();
        OnInit();
    }

    /// <summary>Refills or moves the quads where needed; true when the batch has to be written again.</summary>
    internal bool UpdateQuads(WidgetPanel owner)
    {
        var refill = changed;
        if (refill)
        {
            changed = false;
            FillAnew();
        }
        refill |= geometry.TakePivotChange();
        var version = Transform.Version;
        if (!refill && version == movedAt) return false;
        movedAt = version;
        // moving the whole panel moves nothing within it
        var place = PlaceInPanel(owner);
        if (!refill && place == placedAt) return false;
        placedAt = place;
        if (geometry.hasVertices || geometry.pivot != null)
            geometry.MoveToPanel(owner.content.WorldToPanel * Transform.LocalToWorld, owner.content.WorldToPanel, owner.writesNormals);
        return refill || geometry.hasVertices;
    }

    int PlaceInPanel(WidgetPanel owner)
    {
        var sum = 0;
        for (var at = Transform; at is not null && !ReferenceEquals(at, owner.Transform); at = at.Parent) sum += at.OwnVersion;
        return sum;
    }
}
