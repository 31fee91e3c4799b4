namespace Trelm.UI;

/// <summary>A draw call for neighbouring widgets of one panel that share the material, texture and shader.</summary>
public sealed class WidgetBatch
{
    static readonly ShaderProperty fontTexture = "_FontTex";

    /// <summary>The material that is copied for widgets without a material of their own.</summary>
    static readonly Material defaultMaterial = new((Shader?)null);

    /// <summary>All batches that are in use.</summary>
    public static readonly UIDrawCallList inUse = new();

    /// <summary>The pool of released batches.</summary>
    public static readonly UIDrawCallList spare = new();

    internal int idxInDrawCallList = -1;
    internal readonly List<Widget> widgets = [];

    readonly Mesh mesh = new() { Name = "UI batch", Dynamic = true };

    /// <summary>The batch's own copy of <see cref="widgetMaterial"/>, with the clipping and the render queue of this batch.</summary>
    readonly Material material = new((Shader?)null);

    /// <summary>True when the material of the widgets has to be copied again, because the batch got new widgets.</summary>
    bool needsMaterialCopy;
    bool isDrawnThisFrame;

    /// <summary>The last result of <see cref="Clipped"/>, which is the shader's variant with clipping.</summary>
    Shader? clippedShader;

    /// <summary>The shader without clipping for which <see cref="clippedShader"/> was found.</summary>
    Shader? clippedSource;

    /// <summary>The number of regions by which <see cref="clippedShader"/> clips.</summary>
    int clippedRegionCount;

    /// <summary>True when <see cref="clippedShader"/> also applies a mask texture.</summary>
    bool clippedByMask;

    WidgetBatch() { }

    public WidgetPanel panel { get; private set; } = null!;

    /// <summary>The material of the widgets. The batch is drawn with its own copy of it.</summary>
    public Material? widgetMaterial { get; private set; }

    public Texture? mainTexture { get; set; }

    /// <summary>The font texture of a batch that contains pictures and texts. Its pictures use the main texture.</summary>
    public Texture? textureBatchFont { get; set; }

    public Shader? shader { get; set; }
    /// <summary>The second material of a particle effect, as in <see cref="Widget.trailMaterial"/>.</summary>
    public Material? trailMaterial { get; private set; }

    /// <summary>
    /// True when the batch draws nothing itself. It contains one widget, such as a particle effect, and only passes the render queue on to
    /// the material of that widget.
    /// </summary>
    public bool isOnlySortRenderQueue { get; private set; }

    /// <summary>True when the batch is clipped to the regions of its panels.</summary>
    public bool isAdaptClipShader { get; private set; }
    public int widgetCount => widgets.Count;

    /// <summary>True when the vertex buffers have to be written again before the next frame is drawn.</summary>
    public bool isDirty { get; set; }

    /// <summary>Position in the drawing order: batches with a greater number are drawn later, and so lie in front.</summary>
    public int renderQueue
    {
        get;
        internal set
        {
            field = value;
            if (!isOnlySortRenderQueue) return;
            // The widget has a renderer of its own, such as a particle effect, which reads the queue from its materials.
            if (widgetMaterial.IsAlive()) widgetMaterial.RenderQueue = value;
            if (trailMaterial.IsAlive()) trailMaterial.RenderQueue = value;
        }
    }

    /// <summary>True when the batch uses the shader that draws pictures and texts together, with one texture for each.</summary>
    bool hasPicturesAndTexts => WidgetPanel.IsBatch(shader);

    /// <summary>Takes an empty batch from the pool and sets it up for its first widget, which the caller then adds.</summary>
    internal static WidgetBatch Begin(WidgetPanel panel, Widget first, Material? material, Shader? shader)
    {
        var batch = spare.Pop() ?? new();
        inUse.Add(batch);
        batch.panel = panel;
        batch.shader = shader;
        batch.widgetMaterial = material;
        batch.isOnlySortRenderQueue = first.IsOnlySortRenderQueue;
        batch.isAdaptClipShader = first.IsAdaptClipShader;
        batch.trailMaterial = first.trailMaterial;
        batch.isDirty = true;
        batch.needsMaterialCopy = true;
        return batch;
    }

    /// <summary>Returns true if the next widget in drawing order can be added to this batch.</summary>
    internal bool CanAdd(Widget widget, Material? material, Texture? texture, Shader? wantedShader)
    {
        // A widget with a renderer of its own, such as a particle effect, needs its own render queue, and so its own batch.
        if (isOnlySortRenderQueue || widget.IsOnlySortRenderQueue) return false;
        if (!ReferenceEquals(shader, wantedShader)) return false;
        // An onDraw callback changes the material, which must not affect any other widget.
        if (widget.onDraw is not null || widgets[0].onDraw is not null) return false;
        if (!hasPicturesAndTexts) return ReferenceEquals(widgetMaterial, material) && ReferenceEquals(mainTexture, texture);
        // A batch for pictures and texts has one texture for each kind.
        // The widget can be added if the texture of its kind is not set yet, or is the same.
        var textureOfKind = IsPicture(widget) ? mainTexture : textureBatchFont;
        return textureOfKind is null || ReferenceEquals(textureOfKind, texture);
    }

    /// <summary>Adds the next widget in drawing order. Call <see cref="CanAdd"/> first, unless the batch is empty.</summary>
    internal void Add(Widget widget, Texture? texture)
    {
        widgets.Add(widget);
        widget.batch = this;
        if (hasPicturesAndTexts && !IsPicture(widget)) textureBatchFont = texture;
        else mainTexture = texture;
    }

    /// <summary>Removes all widgets and returns the batch to the pool.</summary>
    internal void End()
    {
        // A widget that has moved to another panel can already belong to a batch there.
        foreach (var widget in widgets)
            if (ReferenceEquals(widget.batch, this)) widget.batch = null;
        widgets.Clear();
        mainTexture = textureBatchFont = null;
        widgetMaterial = trailMaterial = null;
        shader = null;
        inUse.Remove(this);
        spare.Add(this);
    }

    /// <summary>Copies the vertices of all widgets to the buffers of the mesh.</summary>
    internal void Write()
    {
        isDirty = false;
        if (isOnlySortRenderQueue) return;
        var vertexCount = 0;
        foreach (var widget in widgets) vertexCount += widget.geometry.panelVerts.Count;

        var positions = mesh.Positions.Resize(vertexCount);
        var uvs = mesh.Uv0.Resize(vertexCount);
        var colors = mesh.Colors.Resize(vertexCount);
        // The second texture coordinates contain the position of a vertex within its widget, and whether the widget is a picture or a text.
        // Only some shaders need them. The same is true for the normals and tangents.
        var needsPlaces = hasPicturesAndTexts || panel.writesPlaces;
        var places = needsPlaces ? mesh.Uv1.ResizeWide(vertexCount) : default;
        var normals = panel.writesNormals ? mesh.Normals.Resize(vertexCount) : default;
        var tangents = panel.writesNormals ? mesh.Tangents.Resize(vertexCount) : default;
        if (places.IsEmpty) mesh.Uv1.Clear();
        if (normals.IsEmpty)
        {
            mesh.Normals.Clear();
            mesh.Tangents.Clear();
        }

        var first = 0;
        foreach (var widget in widgets)
        {
            var geometry = widget.geometry;
            var count = geometry.panelVerts.Count;
            if (count == 0) continue;
            geometry.panelVerts.CopyTo(positions[first..]);
            geometry.uvs.CopyTo(uvs[first..]);
            geometry.cols.CopyTo(colors[first..]);
            if (!places.IsEmpty)
            {
                var flag = widget.GetBatchFlag();
                for (var i = 0; i < count; i++) places[first + i] = new(geometry.verts[i].X, geometry.verts[i].Y, flag, 0f);
            }
            if (!normals.IsEmpty) geometry.WriteNormals(normals.Slice(first, count), tangents.Slice(first, count));
            geometry.onCustomWrite?.Invoke(positions.Slice(first, count), uvs.Slice(first, count), colors.Slice(first, count));
            first += count;
        }
        mesh.SetQuads();
    }

    /// <summary>Updates the material for this frame, and decides whether the batch is drawn.</summary>
    internal void Prepare()
    {
        isDrawnThisFrame = false;
        // The widget has a renderer of its own, such as a particle effect, so the batch draws nothing.
        if (isOnlySortRenderQueue)
        {
            PrepareForOtherRenderer();
            return;
        }
        if (mesh.VertexCount == 0) return;
        // Draw nothing if the texture was destroyed. Without a texture, the widgets would be white rectangles.
        // A batch of pictures and texts is still drawn, because its texts have a texture of their own.
        var isTextureDestroyed = mainTexture is not null && !mainTexture.IsAlive();
        if (isTextureDestroyed && !hasPicturesAndTexts) return;
        var wantedShader = shader.IsAlive() ? shader : KivuShaderLoader.LoadShader(WidgetShaders.Picture);
        if (!wantedShader.IsAlive()) return;

        if (needsMaterialCopy) material.CopyFrom(widgetMaterial.IsAlive() ? widgetMaterial : defaultMaterial);
        needsMaterialCopy = false;
        // Some widgets are not clipped. For them, isAdaptClipShader is false.
        var regionCount = isAdaptClipShader ? panel.clipCount : 0;
        material.Shader = regionCount == 0 ? wantedShader : Clipped(wantedShader, regionCount);
        material.RenderQueue = renderQueue;
        material.MainTexture = mainTexture;
        if (hasPicturesAndTexts) material.SetTexture(fontTexture, textureBatchFont);
        if (regionCount > 0) ClipRegions.Write(panel, material, regionCount, panel.Transform.LocalToWorld);
        isDrawnThisFrame = true;
        // A widget with this callback is the only one in its batch, so it is enough to ask the first one.
        try { widgets[0].onDraw?.Invoke(material); }
        catch (Exception exception) { Log.Exception(exception); }
    }

    /// <summary>Writes the clip regions to the material of a widget that is drawn by another renderer.</summary>
    void PrepareForOtherRenderer()
    {
        if (!isAdaptClipShader || !widgetMaterial.IsAlive()) return;
        var regionCount = panel.clipCount;
        // The vertices of such a renderer, for example of a particle effect, are in world space already. So the matrix changes nothing.
        if (regionCount > 0) ClipRegions.Write(panel, widgetMaterial, regionCount, Matrix.Identity);
    }

    /// <summary>Adds the batch to the draw list of a camera.</summary>
    internal void Collect(DrawList draws, int order)
    {
        if (isDrawnThisFrame) draws.Add(mesh, panel.Transform.LocalToWorld, material, order: order);
    }

    /// <summary>
    /// Returns the variant of a shader that clips by the given number of regions.
    /// The last result is kept, so that the search by name is rare.
    /// </summary>
    Shader Clipped(Shader source, int regionCount)
    {
        var byMask = panel.clipping == Clipping.TextureClip;
        var isSameAsLast = ReferenceEquals(clippedSource, source) && clippedRegionCount == regionCount && clippedByMask == byMask;
        if (isSameAsLast && clippedShader.IsAlive()) return clippedShader;
        clippedSource = source;
        clippedRegionCount = regionCount;
        clippedByMask = byMask;
        clippedShader = WidgetShaders.FindClipped(source.Name, regionCount, byMask) ?? source;
        return clippedShader;
    }

    static bool IsPicture(Widget widget) => widget.GetBatchFlag() > 0.5f;
}
