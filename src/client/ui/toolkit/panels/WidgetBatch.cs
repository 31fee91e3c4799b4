namespace Trelm.UI;

/// <summary>A draw call for neighbouring widgets of one panel that share the material, texture and shader.</summary>
public sealed class WidgetBatch
{
    static readonly ShaderProperty fontTexture = "_FontTex";

    /// <summary>The material that is copied for widgets without a material of their own.</summary>
    static readonly Material plain = new((Shader?)null);

    /// <summary>The batches that are in use, and the pool of released ones.</summary>
    public static readonly UIDrawCallList inUse = new(), spare = new();

    internal int idxInDrawCallList = -1;
    internal readonly List<Widget> widgets = [];

    readonly Mesh mesh = new() { Name = "UI batch", Dynamic = true };
    readonly Material material = new((Shader?)null);
    Shader? clippedFrom, clippedShader;
    int clippedBy;
    bool clippedByMask, isNew, isShown;

    WidgetBatch() { }

    public WidgetPanel panel { get; private set; } = null!;

    /// <summary>The material of the widgets. The batch is drawn with its own copy of it.</summary>
    public Material? widgetMaterial { get; private set; }

    public Texture? mainTexture { get; set; }

    /// <summary>The font texture of a batch that contains pictures and texts. Its pictures use the main texture.</summary>
    public Texture? textureBatchFont { get; set; }

    public Shader? shader { get; set; }
    public Material? trailMaterial { get; private set; }
    public bool isOnlySortRenderQueue { get; private set; }
    public bool isAdaptClipShader { get; private set; }
    public int widgetCount => widgets.Count;

    /// <summary>True when the vertex buffers have to be written again before the next frame is drawn.</summary>
    public bool isDirty { get; set; }

    public int renderQueue
    {
        get;
        internal set
        {
            field = value;
            if (!isOnlySortRenderQueue) return;
            if (widgetMaterial.IsAlive()) widgetMaterial.RenderQueue = value;
            if (trailMaterial.IsAlive()) trailMaterial.RenderQueue = value;
        }
    }

    bool isMixed => WidgetPanel.IsBatch(shader);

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
        batch.isDirty = batch.isNew = true;
        return batch;
    }

    /// <summary>Returns true if the next widget in drawing order can be added to this batch.</summary>
    internal bool Takes(Widget widget, Material? material, Texture? texture, Shader? wanted)
    {
        if (isOnlySortRenderQueue || widget.IsOnlySortRenderQueue || !ReferenceEquals(shader, wanted)) return false;
        // An onDraw callback changes the material, which must not affect any other widget.
        if (widget.onDraw is not null || widgets[0].onDraw is not null) return false;
        if (!isMixed) return ReferenceEquals(widgetMaterial, material) && ReferenceEquals(mainTexture, texture);
        // A batch for pictures and texts has one texture for each.
        // The widget fits if the texture of its kind is not set yet, or is the same.
        var taken = widget.GetBatchFlag() > 0.5f ? mainTexture : textureBatchFont;
        return taken is null || ReferenceEquals(taken, texture);
    }

    internal void Take(Widget widget, Texture? texture)
    {
        widgets.Add(widget);
        widget.batch = this;
        if (isMixed && widget.GetBatchFlag() <= 0.5f) textureBatchFont = texture;
        else mainTexture = texture;
    }

    /// <summary>Removes all widgets and returns the batch to the pool.</summary>
    internal void End()
    {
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
        var count = 0;
        foreach (var widget in widgets) count += widget.geometry.panelVerts.Count;

        var positions = mesh.Positions.Resize(count);
        var uvs = mesh.Uv0.Resize(count);
        var colors = mesh.Colors.Resize(count);
        var places = isMixed || panel.writesPlaces ? mesh.Uv1.ResizeWide(count) : default;
        var normals = panel.writesNormals ? mesh.Normals.Resize(count) : default;
        var tangents = panel.writesNormals ? mesh.Tangents.Resize(count) : default;
        if (places.IsEmpty) mesh.Uv1.Clear();
        if (normals.IsEmpty)
        {
            mesh.Normals.Clear();
            mesh.Tangents.Clear();
        }

        var at = 0;
        foreach (var widget in widgets)
        {
            var geometry = widget.geometry;
            var own = geometry.panelVerts.Count;
            if (own == 0) continue;
            geometry.panelVerts.CopyTo(positions[at..]);
            geometry.uvs.CopyTo(uvs[at..]);
            geometry.cols.CopyTo(colors[at..]);
            if (!places.IsEmpty)
            {
                var flag = widget.GetBatchFlag();
                for (var i = 0; i < own; i++) places[at + i] = new(geometry.verts[i].X, geometry.verts[i].Y, flag, 0f);
            }
            if (!normals.IsEmpty) geometry.WriteNormals(normals.Slice(at, own), tangents.Slice(at, own));
            geometry.onCustomWrite?.Invoke(positions.Slice(at, own), uvs.Slice(at, own), colors.Slice(at, own));
            at += own;
        }
        mesh.SetQuads();
    }

    /// <summary>Updates the material for this frame.</summary>
    internal void Prepare()
    {
        isShown = false;
        if (isOnlySortRenderQueue)
        {
            // Another renderer draws with this material, and its vertices are in world space.
            // So give it the clip regions in world space, too.
            if (isAdaptClipShader && widgetMaterial.IsAlive() && panel.clipCount is var regions and > 0) ClipRegions.Write(panel, widgetMaterial, regions, Matrix.Identity);
            return;
        }
        // Draw nothing if the texture was destroyed. Without a texture, the widgets would be white rectangles.
        if (mesh.VertexCount == 0 || !isMixed && mainTexture is not null && !mainTexture.IsAlive()) return;
        var wanted = shader.IsAlive() ? shader : KivuShaderLoader.LoadShader(WidgetShaders.Picture);
        if (!wanted.IsAlive()) return;

        if (isNew) material.CopyFrom(widgetMaterial.IsAlive() ? widgetMaterial : plain);
        isNew = false;
        var clips = isAdaptClipShader ? panel.clipCount : 0;
        material.Shader = clips == 0 ? wanted : Clipped(wanted, clips);
        material.RenderQueue = renderQueue;
        material.MainTexture = mainTexture;
        if (isMixed) material.SetTexture(fontTexture, textureBatchFont);
        if (clips > 0) ClipRegions.Write(panel, material, clips, panel.Transform.LocalToWorld);
        isShown = true;
        try { widgets[0].onDraw?.Invoke(material); }
        catch (Exception exception) { Log.Exception(exception); }
    }

    internal void Collect(DrawList draws, int order)
    {
        if (isShown) draws.Add(mesh, panel.Transform.LocalToWorld, material, order: order);
    }

    /// <summary>
    /// Returns the variant of a shader that clips by the given number of regions.
    /// The last result is kept, so that the search by name is rare.
    /// </summary>
    Shader Clipped(Shader wanted, int clips)
    {
        var byMask = panel.clipping == Clipping.TextureClip;
        if (clippedShader.IsAlive() && ReferenceEquals(clippedFrom, wanted) && clippedBy == clips && clippedByMask == byMask) return clippedShader;
        (clippedFrom, clippedBy, clippedByMask) = (wanted, clips, byMask);
        return clippedShader = WidgetShaders.FindClipped(wanted.Name, clips, byMask) ?? wanted;
    }
}
