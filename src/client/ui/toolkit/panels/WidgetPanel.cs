namespace Trelm.UI;

/// <summary>Draws the widgets below it: sorts them, puts neighbours into common draw calls and clips them to its region.</summary>
public sealed class WidgetPanel : AnchoredRect
{
    /// <summary>Where panels without a queue of their own begin.</summary>
    const int FirstQueue = 3000;

    /// <summary>All live panels; after a frame in their drawing order.</summary>
    public static readonly UIPanelList list = new();

    static readonly Comparison<WidgetPanel?> byDepth = static (a, b) => a!.mDepth != b!.mDepth ? a.mDepth.CompareTo(b.mDepth) : a.Id.CompareTo(b.Id);
    static readonly Comparison<Widget?> byOrder = static (a, b) => CompareWidgets(a!, b!);
    static bool panelsUnsorted;

    [Serialised("depth")] int mDepth;
    [Serialised("alpha")] float mAlpha = 1f;
    [Serialised("clipping")] Clipping mClipping;

    /// <summary>Centre and size of the region before it is moved.</summary>
    [Serialised("region")] Vector4 mRegion = new(0f, 0f, 300f, 200f);
    [Serialised("regionOffset")] Vector2 mRegionOffset;

    /// <summary>How many pixels the edges fade over.</summary>
    public Vector2 softEdge = new(4f, 4f);

    /// <summary>Covers the region where the clipping goes by a mask.</summary>
    public Texture? maskTexture;

    /// <summary>Vertices carry normals and tangents, for shaders that light or scale the widgets.</summary>
    public bool writesNormals;

    /// <summary>Vertices carry their place within the widget as second texture coordinates.</summary>
    public bool writesPlaces;

    /// <summary>A fixed first render queue; -1 lets it follow the panel before.</summary>
    public int fixedQueue = -1;

    public readonly UIWidgetList widgets = new();
    public readonly List<WidgetBatch> batches = [];

    internal int idxInPanelList = -1;

    static readonly ShaderProperty clipX = "_ClipX", clipY = "_ClipY", clipFade = "_ClipFade", clipMask = "_ClipTex";
    static Shader? loadedBatchShader;

    bool unsorted, rebuild, rebuilt;

    static WidgetPanel()
    {
        GameLoop.Add(FramePhase.Panels, UpdateAll);
        Graphics.AddSource(new Source());
    }

    /// <summary>Pictures and texts of one panel can share it, whatever their textures.</summary>
    [Exposed]
    public static Shader? ShaderBatchImageLabel =>
        loadedBatchShader.IsAlive() ? loadedBatchShader : loadedBatchShader = KivuShaderLoader.LoadShader(WidgetShaders.Batch);

    [Exposed]
    public Material? MatBatchImageLabel =>
        field ??= ShaderBatchImageLabel is { } shader ? new Material(shader) { Name = "Pictures and texts" } : null;

    /// <summary>Greater lies in front; equal ones lie in the order of their creation.</summary>
    public int depth
    {
        get => mDepth;
        set
        {
            if (mDepth == value) return;
            mDepth = value;
            panelsUnsorted = true;
        }
    }

    public override float alpha
    {
        get => mAlpha;
        set
        {
            if (mAlpha == value) return;
            mAlpha = value;
            InvalidateAlpha();
        }
    }

    public Clipping clipping
    {
        get => mClipping;
        set
        {
            if (mClipping == value) return;
            mClipping = value;
            rebuild = true;
        }
    }

    public Vector4 ownRegion
    {
        get => mRegion;
        set
        {
            if (mRegion == value) return;
            mRegion = value;
            sizeVersion++;
        }
    }

    /// <summary>Moves the region within the panel; a scroll view moves the panel the other way.</summary>
    public Vector2 regionOffset
    {
        get => mRegionOffset;
        set
        {
            if (mRegionOffset == value) return;
            mRegionOffset = value;
            sizeVersion++;
        }
    }

    /// <summary>Centre and size of what shows, in the panel's space.</summary>
    public Vector4 shownRegion
    {
        get
        {
            if (mClipping != Clipping.None) return mRegion + new Vector4(mRegionOffset, 0f, 0f);
            var size = UIScreen.SizeIn(this);
            return new(0f, 0f, size.X, size.Y);
        }
    }

    public float width
    {
        get => GetShownSize().X;
        set => ownRegion = mRegion with { Z = value };
    }

    public float height
    {
        get => GetShownSize().Y;
        set => ownRegion = mRegion with { W = value };
    }

    public bool clipsContent => mClipping is Clipping.SoftClip or Clipping.TextureClip;

    /// <summary>Clipping panels from this one up.</summary>
    public int clipCount
    {
        get
        {
            var count = 0;
            for (AnchoredRect? above = this; above is not null; above = above.parent)
                if (above is WidgetPanel { clipsContent: true }) count++;
            return count;
        }
    }

    public override Rect localRect
    {
        get
        {
            var region = shownRegion;
            return new(region.X - region.Z * 0.5f, region.Y - region.W * 0.5f, region.Z, region.W);
        }
    }

    internal override bool fillsScreen => mClipping == Clipping.None;

    public Vector2 GetShownSize() => shownRegion is var region ? new(region.Z, region.W) : default;

    public void SetRect(float centerX, float centerY, float width, float height) => ownRegion = new(centerX, centerY, width, height);

    /// <summary>How far content with these corners must move to lie within the region, or at its start where it doesn't fit.</summary>
    public Vector3 OffsetToFit(Vector2 min, Vector2 max)
    {
        var region = shownRegion;
        var softness = mClipping == Clipping.SoftClip ? softEdge : Vector2.Zero;
        Vector2 half = new Vector2(region.Z, region.W) * 0.5f - softness, center = new(region.X, region.Y);
        return new(Axis(min.X, max.X, center.X - half.X, center.X + half.X), Axis(min.Y, max.Y, center.Y - half.Y, center.Y + half.Y), 0f);

        static float Axis(float min, float max, float low, float high)
        {
            if (max - min > high - low) (low, high) = (high - (max - min), low + (max - min));
            return min < low ? low - min : max > high ? high - max : 0f;
        }
    }

    internal static bool IsBatch(Shader? shader) => shader is not null && ReferenceEquals(shader, loadedBatchShader);

    internal Matrix worldToLocal { get; private set; } = Matrix.Identity;

    /// <summary>A widget shows another texture than its draw call.</summary>
    internal void MarkRebuild() => rebuild = true;

    internal void MarkOrderDirty() => unsorted = true;

    internal void Add(Widget widget)
    {
        widget.panel = this;
        widgets.Add(widget);
        unsorted = rebuild = true;
    }

    internal void Remove(Widget widget)
    {
        widgets.Remove(widget);
        widget.panel = null;
        widget.batch = null;
        rebuild = true;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        list.Add(this);
        panelsUnsorted = true;
        HandOver(Transform, isBelowRect: false);
    }

    protected override void OnDisabled()
    {
        list.Remove(this);
        EndBatches();
        // the widgets find themselves another panel, if there is one
        while (widgets.Pop() is { } widget)
        {
            widget.panel = null;
            widget.batch = null;
            widget.JoinPanel();
        }
        base.OnDisabled();
    }

    protected override void SetEdges(float left, float right, float bottom, float top)
    {
        var at = Transform.LocalPosition;
        ownRegion = new(
            (left + right) * 0.5f - at.X - mRegionOffset.X, (bottom + top) * 0.5f - at.Y - mRegionOffset.Y,
            MathF.Max(2f, MathF.Round(right - left)), MathF.Max(2f, MathF.Round(top - bottom)));
    }

    /// <summary>Widgets that were live before this panel was move over to it, and the rectangles right below fade with it.</summary>
    void HandOver(Transform at, bool isBelowRect)
    {
        foreach (var child in at.Children)
        {
            var rect = child.Get<AnchoredRect>();
            if (!isBelowRect && rect is { IsLive: true }) rect.Relink();
            if (child.Get<WidgetPanel>() is { IsLive: true }) continue;
            if (child.Get<Widget>() is { IsLive: true } widget)
            {
                widget.LeavePanel();
                widget.JoinPanel();
            }
            HandOver(child, isBelowRect || rect is not null);
        }
    }

    static void UpdateAll()
    {
        UIScreen.Refresh();
        Anchors.Follow();
        if (panelsUnsorted)
        {
            panelsUnsorted = false;
            list.Sort(byDepth);
        }
        var queue = FirstQueue;
        for (var i = 0; i < list.Count; i++)
        {
            if (list[i] is not { } panel) continue;
            panel.UpdateWidgets();
            var first = panel.fixedQueue >= 0 ? panel.fixedQueue : queue;
            // whoever draws by these queues hears when other panels move them
            panel.rebuilt |= panel.batches.Count > 0 && panel.batches[0].renderQueue != first;
            for (var c = 0; c < panel.batches.Count; c++) panel.batches[c].renderQueue = first + c;
            if (panel.fixedQueue < 0) queue += panel.batches.Count;
        }
        for (var i = 0; i < list.Count; i++)
            if (list[i] is { } panel) panel.TellRebuilt();
    }

    void UpdateWidgets()
    {
        worldToLocal = Transform.WorldToLocal;
        // an update may take widgets out of the list or add some
        for (var i = 0; i < widgets.Count; i++) widgets[i]!.RunUpdate();
        for (var i = 0; i < widgets.Count; i++)
        {
            var widget = widgets[i]!;
            if (!widget.UpdateQuads(this)) continue;
            if (widget.batch is { } call && widget.geometry.hasVertices) call.isDirty = true;
            else rebuild |= widget.batch is not null != Takes(widget);
        }
        if (unsorted) Sort();
        if (rebuild) BuildBatches();
        foreach (var call in batches)
            if (call.isDirty) call.Write();
    }

    static bool Takes(Widget widget) => widget.geometry.hasVertices || widget.IsOnlySortRenderQueue;

    void Sort()
    {
        unsorted = false;
        for (var i = 1; i < widgets.Count; i++)
        {
            if (CompareWidgets(widgets[i - 1]!, widgets[i]!) <= 0) continue;
            widgets.Sort(byOrder);
            rebuild = true;
            return;
        }
    }

    static int CompareWidgets(Widget a, Widget b)
    {
        if (a.depth != b.depth) return a.depth.CompareTo(b.depth);
        // at equal depth what lies deeper in the tree covers its parents; unrelated ones gather by what they share
        if (a.treeLevel != b.treeLevel) return a.treeLevel.CompareTo(b.treeLevel);
        var material = Id(a.material).CompareTo(Id(b.material));
        if (material != 0) return material;
        var texture = Id(a.mainTexture).CompareTo(Id(b.mainTexture));
        return texture != 0 ? texture : a.Id.CompareTo(b.Id);

        static int Id(EngineObject? target) => target is null ? 0 : target.Id;
    }

    void BuildBatches()
    {
        rebuild = false;
        rebuilt = true;
        EndBatches();
        WidgetBatch? current = null;
        for (var i = 0; i < widgets.Count; i++)
        {
            var widget = widgets[i]!;
            if (!Takes(widget)) continue;
            var texture = widget.mainTexture;
            var material = widget.material;
            var shader = widget.shader;
            if (current is null || !current.Takes(widget, material, texture, shader))
            {
                current = WidgetBatch.Begin(this, widget, material, shader);
                batches.Add(current);
            }
            current.Take(widget, texture);
        }
    }

    void EndBatches()
    {
        foreach (var call in batches) call.End();
        batches.Clear();
    }

    /// <summary>Tells a material where the regions of this panel and of those above it lie, seen from the space that its vertices are in.</summary>
    internal void WriteClips(Material material, int count, in Matrix toWorld)
    {
        Span<Vector4> x = stackalloc Vector4[count], y = stackalloc Vector4[count], fade = stackalloc Vector4[count];
        var at = 0;
        for (AnchoredRect? above = this; above is not null; above = above.parent)
        {
            if (above is not WidgetPanel { clipsContent: true } clip) continue;
            var toClip = clip.Transform.WorldToLocal * toWorld;
            var region = clip.shownRegion;
            Vector2 half = Vector2.Max(new Vector2(region.Z, region.W) * 0.5f, new(0.5f));
            x[at] = new(toClip[0, 0] / half.X, toClip[0, 1] / half.X, (toClip[0, 3] - region.X) / half.X, 0f);
            y[at] = new(toClip[1, 0] / half.Y, toClip[1, 1] / half.Y, (toClip[1, 3] - region.Y) / half.Y, 0f);
            fade[at] = new(half / Vector2.Max(clip.softEdge, new(0.01f)), 0f, 0f);
            at++;
        }
        material.SetVectors(clipX, x);
        material.SetVectors(clipY, y);
        material.SetVectors(clipFade, fade);
        if (mClipping == Clipping.TextureClip) material.SetTexture(clipMask, maskTexture);
    }

    void TellRebuilt()
    {
        if (!rebuilt) return;
        rebuilt = false;
        for (var i = 0; i < widgets.Count; i++) widgets[i]!.OnPanelRebuild();
    }

    /// <summary>Brings the draw calls of all panels into the pictures.</summary>
    sealed class Source : IRenderSource
    {
        public void Collect(Camera camera, DrawList draws)
        {
            for (var i = 0; i < list.Count; i++)
            {
                if (list[i] is not { } panel || (camera.CullingMask & 1 << panel.Object.Layer) == 0) continue;
                foreach (var call in panel.batches) call.Collect(draws, i);
            }
        }
    }
}
