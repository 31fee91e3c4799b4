namespace Trelm.UI;

/// <summary>Draws the widgets below it: sorts them, puts neighbours into common draw calls and clips them to its region.</summary>
public sealed class UIPanel : UIRect
{
    /// <summary>Where panels without a queue of their own begin.</summary>
    const int FirstQueue = 3000;

    /// <summary>All live panels; after a frame in their drawing order.</summary>
    public static readonly UIPanelList list = new();

    static readonly Comparison<UIPanel?> byDepth = static (a, b) => a!.mDepth != b!.mDepth ? a.mDepth.CompareTo(b.mDepth) : a.Id.CompareTo(b.Id);
    static readonly Comparison<UIWidget?> byOrder = static (a, b) => CompareWidgets(a!, b!);
    static bool panelsUnsorted;

    [Serialised("depth")] int mDepth;
    [Serialised("alpha")] float mAlpha = 1f;
    [Serialised("clipping")] UIClipping mClipping;

    /// <summary>Centre and size of the region before it is moved.</summary>
    [Serialised("region")] Vector4 mClipRange = new(0f, 0f, 300f, 200f);
    [Serialised("clipOffset")] Vector2 mClipOffset;

    /// <summary>How many pixels the edges fade over.</summary>
    public Vector2 clipSoftness = new(4f, 4f);

    /// <summary>Covers the region where the clipping goes by a mask.</summary>
    public Texture? clipTexture;

    /// <summary>Vertices carry normals and tangents, for shaders that light or scale the widgets.</summary>
    public bool generateNormals;

    /// <summary>Vertices carry their place within the widget as second texture coordinates.</summary>
    public bool generateUV2;

    /// <summary>A fixed first render queue; -1 lets it follow the panel before.</summary>
    public int startingRenderQueue = -1;

    public readonly UIWidgetList widgets = new();
    public readonly List<UIDrawCall> drawCalls = [];

    internal int idxInPanelList = -1;

    static readonly ShaderProperty clipX = "_ClipX", clipY = "_ClipY", clipFade = "_ClipFade", clipMask = "_ClipTex";
    static Shader? loadedBatchShader;

    bool unsorted, rebuild, rebuilt;

    static UIPanel()
    {
        GameLoop.Add(FramePhase.Panels, UpdateAll);
        Graphics.AddSource(new Source());
    }

    /// <summary>Pictures and texts of one panel can share it, whatever their textures.</summary>
    [Exposed]
    public static Shader? ShaderBatchImageLabel =>
        loadedBatchShader.IsAlive() ? loadedBatchShader : loadedBatchShader = KivuShaderLoader.LoadShader(UIShaders.Batch);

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

    public UIClipping clipping
    {
        get => mClipping;
        set
        {
            if (mClipping == value) return;
            mClipping = value;
            rebuild = true;
        }
    }

    public Vector4 baseClipRegion
    {
        get => mClipRange;
        set
        {
            if (mClipRange == value) return;
            mClipRange = value;
            sizeVersion++;
        }
    }

    /// <summary>Moves the region within the panel; a scroll view moves the panel the other way.</summary>
    public Vector2 clipOffset
    {
        get => mClipOffset;
        set
        {
            if (mClipOffset == value) return;
            mClipOffset = value;
            sizeVersion++;
        }
    }

    /// <summary>Centre and size of what shows, in the panel's space.</summary>
    public Vector4 finalClipRegion
    {
        get
        {
            if (mClipping != UIClipping.None) return mClipRange + new Vector4(mClipOffset, 0f, 0f);
            var size = UIScreen.SizeIn(this);
            return new(0f, 0f, size.X, size.Y);
        }
    }

    public float width
    {
        get => GetViewSize().X;
        set => baseClipRegion = mClipRange with { Z = value };
    }

    public float height
    {
        get => GetViewSize().Y;
        set => baseClipRegion = mClipRange with { W = value };
    }

    public bool hasClipping => mClipping is UIClipping.SoftClip or UIClipping.TextureMask;

    /// <summary>Clipping panels from this one up.</summary>
    public int clipCount
    {
        get
        {
            var count = 0;
            for (UIRect? above = this; above is not null; above = above.parent)
                if (above is UIPanel { hasClipping: true }) count++;
            return count;
        }
    }

    public override Rect localRect
    {
        get
        {
            var region = finalClipRegion;
            return new(region.X - region.Z * 0.5f, region.Y - region.W * 0.5f, region.Z, region.W);
        }
    }

    internal override bool fillsScreen => mClipping == UIClipping.None;

    public Vector2 GetViewSize() => finalClipRegion is var region ? new(region.Z, region.W) : default;

    public void SetRect(float centerX, float centerY, float width, float height) => baseClipRegion = new(centerX, centerY, width, height);

    /// <summary>How far content with these corners must move to lie within the region, or at its start where it doesn't fit.</summary>
    public Vector3 CalculateConstrainOffset(Vector2 min, Vector2 max)
    {
        var region = finalClipRegion;
        var softness = mClipping == UIClipping.SoftClip ? clipSoftness : Vector2.Zero;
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

    internal void Add(UIWidget widget)
    {
        widget.panel = this;
        widgets.Add(widget);
        unsorted = rebuild = true;
    }

    internal void Remove(UIWidget widget)
    {
        widgets.Remove(widget);
        widget.panel = null;
        widget.drawCall = null;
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
        EndDrawCalls();
        // the widgets find themselves another panel, if there is one
        while (widgets.Pop() is { } widget)
        {
            widget.panel = null;
            widget.drawCall = null;
            widget.CreatePanel();
        }
        base.OnDisabled();
    }

    protected override void SetEdges(float left, float right, float bottom, float top)
    {
        var at = Transform.LocalPosition;
        baseClipRegion = new(
            (left + right) * 0.5f - at.X - mClipOffset.X, (bottom + top) * 0.5f - at.Y - mClipOffset.Y,
            MathF.Max(2f, MathF.Round(right - left)), MathF.Max(2f, MathF.Round(top - bottom)));
    }

    /// <summary>Widgets that were live before this panel was move over to it, and the rectangles right below fade with it.</summary>
    void HandOver(Transform at, bool isBelowRect)
    {
        foreach (var child in at.Children)
        {
            var rect = child.Get<UIRect>();
            if (!isBelowRect && rect is { IsLive: true }) rect.Relink();
            if (child.Get<UIPanel>() is { IsLive: true }) continue;
            if (child.Get<UIWidget>() is { IsLive: true } widget)
            {
                widget.RemoveFromPanel();
                widget.CreatePanel();
            }
            HandOver(child, isBelowRect || rect is not null);
        }
    }

    static void UpdateAll()
    {
        UIScreen.Refresh();
        UIAnchors.Follow();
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
            var first = panel.startingRenderQueue >= 0 ? panel.startingRenderQueue : queue;
            // whoever draws by these queues hears when other panels move them
            panel.rebuilt |= panel.drawCalls.Count > 0 && panel.drawCalls[0].renderQueue != first;
            for (var c = 0; c < panel.drawCalls.Count; c++) panel.drawCalls[c].renderQueue = first + c;
            if (panel.startingRenderQueue < 0) queue += panel.drawCalls.Count;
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
            if (!widget.UpdateGeometry(this)) continue;
            if (widget.drawCall is { } call && widget.geometry.hasVertices) call.isDirty = true;
            else rebuild |= widget.drawCall is not null != Takes(widget);
        }
        if (unsorted) Sort();
        if (rebuild) BuildDrawCalls();
        foreach (var call in drawCalls)
            if (call.isDirty) call.Write();
    }

    static bool Takes(UIWidget widget) => widget.geometry.hasVertices || widget.IsOnlySortRenderQueue;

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

    static int CompareWidgets(UIWidget a, UIWidget b)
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

    void BuildDrawCalls()
    {
        rebuild = false;
        rebuilt = true;
        EndDrawCalls();
        UIDrawCall? current = null;
        for (var i = 0; i < widgets.Count; i++)
        {
            var widget = widgets[i]!;
            if (!Takes(widget)) continue;
            var texture = widget.mainTexture;
            var material = widget.material;
            var shader = widget.shader;
            if (current is null || !current.Takes(widget, material, texture, shader))
            {
                current = UIDrawCall.Begin(this, widget, material, shader);
                drawCalls.Add(current);
            }
            current.Take(widget, texture);
        }
    }

    void EndDrawCalls()
    {
        foreach (var call in drawCalls) call.End();
        drawCalls.Clear();
    }

    /// <summary>Tells a material where the regions of this panel and of those above it lie, seen from the space that its vertices are in.</summary>
    internal void WriteClips(Material material, int count, in Matrix toWorld)
    {
        Span<Vector4> x = stackalloc Vector4[count], y = stackalloc Vector4[count], fade = stackalloc Vector4[count];
        var at = 0;
        for (UIRect? above = this; above is not null; above = above.parent)
        {
            if (above is not UIPanel { hasClipping: true } clip) continue;
            var toClip = clip.Transform.WorldToLocal * toWorld;
            var region = clip.finalClipRegion;
            Vector2 half = Vector2.Max(new Vector2(region.Z, region.W) * 0.5f, new(0.5f));
            x[at] = new(toClip[0, 0] / half.X, toClip[0, 1] / half.X, (toClip[0, 3] - region.X) / half.X, 0f);
            y[at] = new(toClip[1, 0] / half.Y, toClip[1, 1] / half.Y, (toClip[1, 3] - region.Y) / half.Y, 0f);
            fade[at] = new(half / Vector2.Max(clip.clipSoftness, new(0.01f)), 0f, 0f);
            at++;
        }
        material.SetVectors(clipX, x);
        material.SetVectors(clipY, y);
        material.SetVectors(clipFade, fade);
        if (mClipping == UIClipping.TextureMask) material.SetTexture(clipMask, clipTexture);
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
                foreach (var call in panel.drawCalls) call.Collect(draws, i);
            }
        }
    }
}
