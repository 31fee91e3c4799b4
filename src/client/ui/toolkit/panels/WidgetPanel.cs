namespace Trelm.UI;

/// <summary>Draws the widgets below its object and clips them to its region. Panels with a greater depth lie in front.</summary>
public sealed class WidgetPanel : AnchoredRect
{
    /// <summary>All live panels. They are sorted into drawing order once per frame.</summary>
    public static readonly UIPanelList list = new();

    [Serialised("depth")] int mDepth;
    [Serialised("alpha")] float mAlpha = 1f;
    [Serialised("clipping")] Clipping mClipping;

    /// <summary>Centre and size of the region, before the region offset is added.</summary>
    [Serialised("region")] Vector4 mRegion = new(0f, 0f, 300f, 200f);
    [Serialised("regionOffset")] Vector2 mRegionOffset;

    /// <summary>Width of the area along the edges in which the content fades out, in UI units.</summary>
    public Vector2 softEdge = new(4f, 4f);

    /// <summary>The mask that is stretched over the region, for <see cref="Clipping.TextureClip"/>.</summary>
    public Texture? maskTexture;

    /// <summary>Adds normals and tangents to the vertices, for shaders that light or scale the widgets.</summary>
    public bool writesNormals;

    /// <summary>Adds the position within the widget to the vertices, as second texture coordinates.</summary>
    public bool writesPlaces;

    /// <summary>Render queue of the first batch, or -1 to continue after the previous panel.</summary>
    public int fixedQueue = -1;

    internal readonly PanelContent content;

    /// <summary>Index of this panel in <see cref="list"/>, which is sorted into drawing order.</summary>
    internal int idxInPanelList = -1;

    /// <summary>The loaded <see cref="ShaderBatchImageLabel"/>.</summary>
    static Shader? loadedBatchShader;

    public WidgetPanel() => content = new(this);

    /// <summary>The widgets of this panel. They are sorted into drawing order once per frame.</summary>
    public UIWidgetList widgets => content.Widgets;

    public IReadOnlyList<WidgetBatch> batches => content.Batches;

    /// <summary>The shader that draws pictures and texts in one batch, with one texture for the pictures and one for the texts.</summary>
    [Exposed]
    public static Shader? ShaderBatchImageLabel
    {
        get
        {
            if (!loadedBatchShader.IsAlive()) loadedBatchShader = KivuShaderLoader.LoadShader(WidgetShaders.Batch);
            return loadedBatchShader;
        }
    }

    /// <summary>The material with which this panel draws pictures and texts in one batch.</summary>
    [Exposed]
    public Material? MatBatchImageLabel =>
        field ??= ShaderBatchImageLabel is { } shader ? new Material(shader) { Name = "Pictures and texts" } : null;

    /// <summary>
    /// Drawing order of the panels: a panel with a greater depth lies in front. At equal depth, the panel that was created later does.
    /// </summary>
    public int depth
    {
        get => mDepth;
        set
        {
            if (mDepth == value) return;
            mDepth = value;
            PanelFrame.RequestSorting();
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
            // Rectangles that are anchored to this panel notice the change by this version.
            sizeVersion++;
        }
    }

    /// <summary>Centre and size of the region without the region offset: x, y, width, height.</summary>
    public Vector4 ownRegion
    {
        get => mRegion;
        set
        {
            if (mRegion == value) return;
            mRegion = value;
            // Rectangles that are anchored to this panel notice the change by this version.
            sizeVersion++;
        }
    }

    /// <summary>
    /// Moves the region within the panel.
    /// A scroll area moves the panel itself the other way, so that the region stays in place on the screen.
    /// </summary>
    public Vector2 regionOffset
    {
        get => mRegionOffset;
        set
        {
            if (mRegionOffset == value) return;
            mRegionOffset = value;
            // Rectangles that are anchored to this panel notice the change by this version.
            sizeVersion++;
        }
    }

    /// <summary>Centre and size of the visible region, in the panel's space: x, y, width, height.</summary>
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

    /// <summary>True when content outside the region is invisible.</summary>
    public bool clipsContent => mClipping is Clipping.SoftClip or Clipping.TextureClip;

    /// <summary>Number of panels whose regions clip the content of this panel, including its own.</summary>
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

    /// <summary>Size of the region without its soft edges.</summary>
    public Vector2 clearSize => GetShownSize() - (mClipping == Clipping.SoftClip ? softEdge * 2f : Vector2.Zero);

    /// <summary>Returns the width and height of the visible region in UI units.</summary>
    public Vector2 GetShownSize()
    {
        var region = shownRegion;
        return new(region.Z, region.W);
    }

    public void SetRect(float centerX, float centerY, float width, float height) => ownRegion = new(centerX, centerY, width, height);

    /// <summary>
    /// Returns how far content with these corners has to move to lie within the region.
    /// Content that is larger than the region has to cover it without a gap instead.
    /// </summary>
    public Vector3 OffsetToFit(Vector2 min, Vector2 max)
    {
        var region = shownRegion;
        var halfSize = clearSize * 0.5f;
        var x = OffsetOnAxis(min.X, max.X, region.X - halfSize.X, region.X + halfSize.X);
        var y = OffsetOnAxis(min.Y, max.Y, region.Y - halfSize.Y, region.Y + halfSize.Y);
        return new(x, y, 0f);

        // Returns how far content from min to max has to move along one axis.
        static float OffsetOnAxis(float min, float max, float regionMin, float regionMax)
        {
            // The content may begin at lowestMin at the earliest, and end at highestMax at the latest.
            // Content that fits has to lie between the edges of the region.
            var lowestMin = regionMin;
            var highestMax = regionMax;
            var size = max - min;
            if (size > regionMax - regionMin)
            {
                // Larger content has to cover the whole region. At lowestMin, the content ends where the region ends. With its end at
                // highestMax, it begins where the region begins.
                lowestMin = regionMax - size;
                highestMax = regionMin + size;
            }
            if (min < lowestMin) return lowestMin - min;
            return max > highestMax ? highestMax - max : 0f;
        }
    }

    /// <summary>Returns true for the shader that draws pictures and texts in one batch.</summary>
    internal static bool IsBatch(Shader? shader) => shader is not null && ReferenceEquals(shader, loadedBatchShader);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        PanelFrame.Add(this);
        TakeOverWidgets(Transform);
    }

    protected override void OnDisabled()
    {
        list.Remove(this);
        content.Release();
        base.OnDisabled();
    }

    protected override void SetEdges(float left, float right, float bottom, float top)
    {
        // The edges are in the parent's space. The region is relative to the panel's transform, and does not include the region offset.
        var position = Transform.LocalPosition;
        var centerX = (left + right) * 0.5f - position.X - mRegionOffset.X;
        var centerY = (bottom + top) * 0.5f - position.Y - mRegionOffset.Y;
        const float minSize = 2f;
        ownRegion = new(centerX, centerY, MathF.Max(minSize, MathF.Round(right - left)), MathF.Max(minSize, MathF.Round(top - bottom)));
    }

    /// <summary>
    /// Makes the widgets on a transform and below it search for their panel again. They were enabled before this panel, so they have joined
    /// another panel or none.
    /// </summary>
    static void TakeOverWidgets(Transform top)
    {
        if (top.Get<Widget>() is { IsLive: true } widget) widget.RejoinPanel();
        for (var i = 0; i < top.ChildCount; i++)
        {
            var child = top.Child(i);
            var hasOwnPanel = child.Get<WidgetPanel>() is { IsLive: true };
            if (!hasOwnPanel) TakeOverWidgets(child);
        }
    }
}
