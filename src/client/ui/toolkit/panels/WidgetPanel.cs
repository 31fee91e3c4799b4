namespace Trelm.UI;

/// <summary>Draws the widgets below it, clipped to its region, in front of all panels of a lower depth.</summary>
public sealed class WidgetPanel : AnchoredRect
{
    /// <summary>All live panels; after a frame in their drawing order.</summary>
    public static readonly UIPanelList list = new();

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

    internal readonly PanelContent content;
    internal int idxInPanelList = -1;

    static Shader? loadedBatchShader;

    public WidgetPanel() => content = new(this);

    /// <summary>In their drawing order after a frame.</summary>
    public UIWidgetList widgets => content.Widgets;

    public IReadOnlyList<WidgetBatch> batches => content.Batches;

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
            PanelFrame.SortAgain();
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
            sizeVersion++;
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
    public int clipCount => ClipRegions.Count(this);

    public override Rect localRect
    {
        get
        {
            var region = shownRegion;
            return new(region.X - region.Z * 0.5f, region.Y - region.W * 0.5f, region.Z, region.W);
        }
    }

    internal override bool fillsScreen => mClipping == Clipping.None;

    /// <summary>Of the region between its soft edges.</summary>
    public Vector2 clearSize => GetShownSize() - (mClipping == Clipping.SoftClip ? softEdge * 2f : Vector2.Zero);

    public Vector2 GetShownSize() => shownRegion is var region ? new(region.Z, region.W) : default;

    public void SetRect(float centerX, float centerY, float width, float height) => ownRegion = new(centerX, centerY, width, height);

    /// <summary>How far content with these corners must move to lie within the region, or at its start where it doesn't fit.</summary>
    public Vector3 OffsetToFit(Vector2 min, Vector2 max)
    {
        var region = shownRegion;
        Vector2 half = clearSize * 0.5f, center = new(region.X, region.Y);
        return new(Axis(min.X, max.X, center.X - half.X, center.X + half.X), Axis(min.Y, max.Y, center.Y - half.Y, center.Y + half.Y), 0f);

        static float Axis(float min, float max, float low, float high)
        {
            if (max - min > high - low) (low, high) = (high - (max - min), low + (max - min));
            return min < low ? low - min : max > high ? high - max : 0f;
        }
    }

    internal static bool IsBatch(Shader? shader) => shader is not null && ReferenceEquals(shader, loadedBatchShader);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        PanelFrame.Add(this);
        TakeOver(Transform);
    }

    protected override void OnDisabled()
    {
        list.Remove(this);
        content.Release();
        base.OnDisabled();
    }

    protected override void SetEdges(float left, float right, float bottom, float top)
    {
        var at = Transform.LocalPosition;
        ownRegion = new(
            (left + right) * 0.5f - at.X - mRegionOffset.X, (bottom + top) * 0.5f - at.Y - mRegionOffset.Y,
            MathF.Max(2f, MathF.Round(right - left)), MathF.Max(2f, MathF.Round(top - bottom)));
    }

    /// <summary>Widgets that were live before this panel was move over to it.</summary>
    static void TakeOver(Transform at)
    {
        if (at.Get<Widget>() is { IsLive: true } widget) widget.Rejoin();
        for (var i = 0; i < at.ChildCount; i++)
            if (at.Child(i).Get<WidgetPanel>() is not { IsLive: true }) TakeOver(at.Child(i));
    }
}
