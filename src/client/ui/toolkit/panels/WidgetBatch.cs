namespace Trelm.UI;

/// <summary>Neighbouring widgets of one panel that share material, texture and shader, drawn in one go.</summary>
public sealed class WidgetBatch
{
    static readonly ShaderProperty fontTexture = "_FontTex";

    /// <summary>What a widget without a material of its own begins with.</summary>
    static readonly Material plain = new((Shader?)null);

    /// <summary>Those that are drawn, and those that wait to be used again.</summary>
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

    /// <summary>The widgets' material; what is drawn is a copy that belongs to this batch alone.</summary>
    public Material? widgetMaterial { get; private set; }

    public Texture? mainTexture { get; set; }

    /// <summary>What the texts of a mixed batch read, beside the pictures' main texture.</summary>
    public Texture? textureBatchFont { get; set; }

    public Shader? shader { get; set; }
    public Material? trailMaterial { get; private set; }
    public bool isOnlySortRenderQueue { get; private set; }
    public bool isAdaptClipShader { get; private set; }
    public int widgetCount => widgets.Count;

    /// <summary>The buffers are written again from the widgets' geometry before the next picture.</summary>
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

    /// <summary>Whether the next widget in order can be drawn along.</summary>
    internal bool Takes(Widget widget, Material? material, Texture? texture, Shader? wanted)
    {
        if (isOnlySortRenderQueue || widget.IsOnlySortRenderQueue || !ReferenceEquals(shader, wanted)) return false;
        // who changes the material does so for one widget alone
        if (widget.onDraw is not null || widgets[0].onDraw is not null) return false;
        if (!isMixed) return ReferenceEquals(widgetMaterial, material) && ReferenceEquals(mainTexture, texture);
        // a mixed batch has room for one picture texture and one font texture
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

    /// <summary>Lets the widgets go and waits for its next use.</summary>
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

    /// <summary>Writes the buffers from the geometry of the widgets.</summary>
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

    /// <summary>Makes the material ready for the pictures of this frame.</summary>
    internal void Prepare()
    {
        isShown = false;
        if (isOnlySortRenderQueue)
        {
            // what others draw has its vertices in the world
            if (isAdaptClipShader && widgetMaterial.IsAlive() && panel.clipCount is var regions and > 0) ClipRegions.Write(panel, widgetMaterial, regions, Matrix.Identity);
            return;
        }
        // a picture that was destroyed while it is shown leaves nothing, not a white square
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

    /// <summary>The form of a shader that cuts by so many regions; looked up again only when something else is wanted.</summary>
    Shader Clipped(Shader wanted, int clips)
    {
        var byMask = panel.clipping == Clipping.TextureClip;
        if (clippedShader.IsAlive() && ReferenceEquals(clippedFrom, wanted) && clippedBy == clips && clippedByMask == byMask) return clippedShader;
        (clippedFrom, clippedBy, clippedByMask) = (wanted, clips, byMask);
        return clippedShader = WidgetShaders.FindClipped(wanted.Name, clips, byMask) ?? wanted;
    }
}
