namespace Trelm.UI;

/// <summary>
/// A visible element of the UI, such as a picture or a text. It has a size and a depth, and creates the quads that its panel draws.
/// </summary>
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

    /// <summary>The quads that this widget draws.</summary>
    public readonly WidgetQuads geometry = new();

    /// <summary>
    /// Called right after the quads were filled, to change them. The arguments are the widget, the index of the first new vertex, and the
    /// lists of positions, texture coordinates and colours.
    /// </summary>
    [NonSerialized] public Action<Widget, int, List<Vector3>, List<Vector2>, List<Color>>? onFilled;

    /// <summary>
    /// Called once per frame to change the material before the widget is drawn.
    /// A widget with this callback has a batch of its own, so that no other widget is affected.
    /// </summary>
    public Action<Material>? onDraw
    {
        get;
        set
        {
            var hadCallback = field is not null;
            var hasCallback = value is not null;
            if (hadCallback != hasCallback) panel?.content.RequestNewBatches();
            field = value;
        }
    }

    /// <summary>Called after the widget has taken another size.</summary>
    [NonSerialized] public Action? onChange;

    /// <summary>Index of this widget in the list of its panel, which is sorted into drawing order.</summary>
    internal int idxInWidgetList = -1;

    /// <summary>
    /// Number of objects from the root of the hierarchy down to this widget. Among widgets of equal depth, those with a greater level lie
    /// in front, so that children cover their parents.
    /// </summary>
    internal int treeLevel;

    /// <summary>True when the quads are outdated and have to be filled again.</summary>
    bool changed = true;
    bool initialised;

    /// <summary>Version of the transform when the quads were last converted to the panel's space, or -1 before the first time.</summary>
    int lastTransformVersion = -1;

    /// <summary>
    /// Sum of the versions of all transforms from this widget up to its panel, when the quads were last converted to the panel's space. A
    /// different sum means that the widget has moved within the panel. It is -1 before the first time.
    /// </summary>
    int lastVersionInPanel = -1;

    /// <summary>The panel that draws this widget, or null while the widget is disabled or has no panel above it.</summary>
    public WidgetPanel? panel { get; internal set; }

    /// <summary>The draw call that contains this widget, or null while the widget has no quads.</summary>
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

    /// <summary>Drawing order within the panel: a widget with a greater depth lies in front.</summary>
    [Exposed]
    public int depth
    {
        get => mDepth;
        set
        {
            if (mDepth == value) return;
            mDepth = value;
            panel?.content.RequestSorting();
        }
    }

    [Exposed]
    public Color color
    {
        get => mColor;
        set
        {
            if (mColor == value) return;
            var hasNewAlpha = mColor.A != value.A;
            mColor = value;
            if (hasNewAlpha) InvalidateAlpha();
            FillAgain();
        }
    }

    [Exposed]
    public override float alpha
    {
        get => mColor.A;
        set => color = mColor with { A = value };
    }

    /// <summary>
    /// The point of the widget that lies at the position of its transform.
    /// Changing it also moves the transform, so that the widget stays in place.
    /// </summary>
    public PivotPoint pivot
    {
        get => mPivot;
        set
        {
            if (mPivot == value) return;
            // The new pivot shifts the rectangle relative to the transform, so move the transform by the same distance the other way.
            var before = localRect;
            mPivot = value;
            var after = localRect;
            var offset = new Vector3(before.X - after.X, before.Y - after.Y, 0f) * Transform.LocalScale;
            Transform.LocalPosition += Vector3.Transform(offset, Transform.LocalRotation);
            FillAgain();
            if (fitsCollider) FitCollider();
        }
    }

    /// <summary>The part of the rectangle that is drawn, given by its left, bottom, right and top edge, each from 0 to 1.</summary>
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

    /// <summary>
    /// Position of the pivot in the rectangle: 0, 0.5 or 1, counted from the left and from the bottom.
    /// <see cref="PivotPoint"/> lists three rows of three points, from the top left to the bottom right.
    /// </summary>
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

    /// <summary>The area that the quads cover, in the widget's own space: left, bottom, right, top.</summary>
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

    /// <summary>Borders that are not stretched when a picture is drawn in patches: left, bottom, right, top.</summary>
    public virtual Vector4 border { get => default; set { } }

    /// <summary>
    /// Returns 1 for pictures and 0 for texts. The shader that draws both uses it to select the texture that a vertex reads.
    /// </summary>
    public virtual float GetBatchFlag() => 0f;

    /// <summary>Returns true if the widget uses the shader that draws pictures and texts in one draw call.</summary>
    public virtual bool IsBatch() => false;

    /// <summary>
    /// True for widgets that draw nothing themselves, such as particle effects.
    /// The panel only gives them a render queue, which places their own renderer between the other widgets.
    /// </summary>
    public virtual bool IsOnlySortRenderQueue => false;

    /// <summary>True when the widget is clipped to the regions of its panels.</summary>
    public virtual bool IsAdaptClipShader => true;

    /// <summary>A second material that gets the same render queue, for the trails of a particle effect.</summary>
    public virtual Material? trailMaterial => null;

    public bool isVisible => GetShownAlpha() > 0.001f;

    /// <summary>True when the quads are outdated and will be filled again before the next frame is drawn.</summary>
    public bool isChanged => changed;

    /// <summary>Changes the size and calls <see cref="onChange"/>. Values below the minimum size are raised to it.</summary>
    public void SetSize(int newWidth, int newHeight)
    {
        newWidth = Math.Max(newWidth, minWidth);
        newHeight = Math.Max(newHeight, minHeight);
        if (newWidth == mWidth && newHeight == mHeight) return;
        mWidth = newWidth;
        mHeight = newHeight;
        // Rectangles that are anchored to this widget notice the change by this version.
        sizeVersion++;
        FillAgain();
        if (fitsCollider) FitCollider();
        // An exception in a listener must not stop the caller, which still has to finish its own layout.
        try { onChange?.Invoke(); }
        catch (Exception exception) { Log.Exception(exception); }
    }

    /// <summary>Marks the quads as outdated. They are filled again before the next frame is drawn.</summary>
    public virtual void FillAgain() => changed = true;

    /// <summary>
    /// Leaves the panel and joins the nearest one again. This is needed when the material or texture has changed, because the widget then
    /// needs another draw call, and when a new panel has become the nearest one.
    /// </summary>
    public void RejoinPanel()
    {
        LeavePanel();
        JoinPanel();
    }

    /// <summary>Removes the widget from its panel, so that it is no longer drawn.</summary>
    public void LeavePanel()
    {
        panel?.content.Remove(this);
        changed = true;
    }

    /// <summary>Adds the widget to the nearest live panel on its own object or above it.</summary>
    public void JoinPanel()
    {
        if (panel != null || !IsLive) return;
        WidgetPanel? found = null;
        // Continue up to the root after the panel was found, because the tree level counts all objects above the widget.
        treeLevel = 0;
        for (var at = Transform; at is not null; at = at.Parent)
        {
            treeLevel++;
            if (found is not null) continue;
            if (at.Get<WidgetPanel>() is { IsLive: true } above) found = above;
        }
        found?.content.Add(this);
    }

    /// <summary>Moves the widget to whole UI units.</summary>
    public virtual void MakePixelPerfect()
    {
        var at = Transform.LocalPosition;
        Transform.LocalPosition = new(MathF.Round(at.X), MathF.Round(at.Y), MathF.Round(at.Z));
    }

    /// <summary>Makes the widget touchable: its object gets a box collider that stays as large as the widget.</summary>
    public void AddCollider()
    {
        Object.GetOrAdd<BoxCollider>();
        fitsCollider = true;
        FitCollider();
    }

    /// <summary>Resizes the object's box collider to the size of the widget.</summary>
    public void FitCollider()
    {
        if (Get<BoxCollider>() is not { } box) return;
        var region = localRect;
        box.Center = new(region.Center, 0f);
        box.Size = new(region.Width, region.Height, 1f);
    }

    /// <summary>Called once, before the first update.</summary>
    protected virtual void OnInit() { }

    /// <summary>Called in every frame, after the anchors were updated.</summary>
    protected virtual void OnUpdate() { }

    /// <summary>
    /// Appends the quads of the widget. The vertices of a quad are its left bottom, left top, right top and right bottom corner.
    /// </summary>
    public virtual void OnFill(List<Vector3> verts, List<Vector2> uvs, List<Color> cols) { }

    /// <summary>Called after the panel has rebuilt its batches or their render queues have changed.</summary>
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
        if (IsLive) RejoinPanel();
    }

    protected override void OnAlphaChanged() => changed = true;

    /// <summary>Moves and resizes the widget to new edges. Its position and size are rounded to whole units.</summary>
    protected override void SetEdges(float left, float right, float bottom, float top)
    {
        // The edges are in the parent's space, but the size of a widget does not include its own scale. So divide by the scale.
        var width = right - left;
        var height = top - bottom;
        var pivotPlace = pivotOffset;
        var scale = Transform.LocalScale;
        SetSize(Round(width / DivisorOf(scale.X)), Round(height / DivisorOf(scale.Y)));
        // The transform lies at the pivot of the rectangle.
        Transform.LocalPosition = new(
            MathF.Round(left + width * pivotPlace.X), MathF.Round(bottom + height * pivotPlace.Y), Transform.LocalPosition.Z);

        static float DivisorOf(float scale) => scale == 0f ? 1f : scale;

        // Rounds to the nearest whole number, and x.5 upwards.
        static int Round(float size) => (int)MathF.Floor(size + 0.5f);
    }

    /// <summary>Calls <see cref="OnUpdate"/>, and <see cref="OnInit"/> before the first time.</summary>
    internal void RunUpdate()
    {
        // An exception in one widget must not stop the update of the others.
        try
        {
            if (!initialised) Initialise();
            OnUpdate();
        }
        catch (Exception exception) { Log.Exception(exception); }
    }

    /// <summary>Replaces the quads with new ones. A widget that is invisible or throws an exception has none.</summary>
    void FillQuads()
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

    /// <summary>
    /// Fills the quads again if they are outdated, and converts them to the panel's space if the widget has moved.
    /// Returns true if the batch has to be written again.
    /// </summary>
    internal bool UpdateQuads(WidgetPanel owner)
    {
        var hasNewQuads = changed;
        if (changed)
        {
            changed = false;
            FillQuads();
        }
        // If the widget is scaled around another object (geometry.pivot), the vertices store their distance from this object.
        // So they are outdated when the object has moved.
        var hasNewPivot = geometry.TakePivotChange();
        var isOutdated = hasNewQuads || hasNewPivot;

        var transformVersion = Transform.Version;
        if (!isOutdated && transformVersion == lastTransformVersion) return false;
        lastTransformVersion = transformVersion;
        // The version of the transform also changes when the whole panel moves.
        // In that case the widget keeps its place in the panel, and there is nothing to do.
        var versionInPanel = SumVersionsInPanel(owner);
        if (!isOutdated && versionInPanel == lastVersionInPanel) return false;
        lastVersionInPanel = versionInPanel;

        var worldToPanel = owner.content.WorldToPanel;
        // For a widget with a pivot, MoveToPanel() also stores the vector from the pivot to each vertex. Call it even when the last vertex
        // has disappeared, so that it removes the old vectors.
        var needsMove = geometry.hasVertices || geometry.pivot != null;
        if (needsMove)
            geometry.MoveToPanel(worldToPanel * Transform.LocalToWorld, worldToPanel, owner.writesNormals);
        return isOutdated || geometry.hasVertices;
    }

    /// <summary>
    /// Sums the versions of the transforms between the widget and its panel. The sum changes when the widget moves within the panel.
    /// </summary>
    int SumVersionsInPanel(WidgetPanel owner)
    {
        var sum = 0;
        for (var at = Transform; at is not null && !ReferenceEquals(at, owner.Transform); at = at.Parent) sum += at.OwnVersion;
        return sum;
    }
}
