namespace Trelm.UI;

/// <summary>Neighbouring widgets of one panel that share material, texture and shader, drawn in one go.</summary>
public sealed class WidgetBatch
{
    static readonly ShaderProperty fontTexture = "_FontTex";

    /// <summary>Those that are drawn, and those that wait to be used again.</summary>
    public static readonly UIDrawCallList inUse = new(), spare = new();

    internal int idxInDrawCallList = -1;
    internal readonly List<Widget> widgets = [];

    readonly Mesh mesh = new() { Name = "UI draw call", Dynamic = true };
    Material? ownMaterial;
    Material? shownBase;
    Shader? shownShader;
    int shownClips = -1;

    WidgetBatch() { }

    public WidgetPanel panel { get; private set; } = null!;

    /// <summary>The widgets' material; what is drawn is a copy that belongs to this draw call alone.</summary>
    public Material? widgetMaterial { get; private set; }

    public Texture? mainTexture { get; set; }

    /// <summary>What the texts of a mixed draw call read, beside the pictures' main texture.</summary>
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
        var call = spare.Pop() ?? new();
        inUse.Add(call);
        call.panel = panel;
        call.shader = shader;
        call.widgetMaterial = material;
        call.isOnlySortRenderQueue = first.IsOnlySortRenderQueue;
        call.isAdaptClipShader = first.IsAdaptClipShader;
        call.trailMaterial = first.trailMaterial;
        call.isDirty = true;
        return call;
    }

    /// <summary>Whether the next widget in order can be drawn along.</summary>
    internal bool Takes(Widget widget, Material? material, Texture? texture, Shader? wanted)
    {
        if (isOnlySortRenderQueue || widget.IsOnlySortRenderQueue || !ReferenceEquals(shader, wanted)) return false;
        if (!isMixed) return ReferenceEquals(widgetMaterial, material) && ReferenceEquals(mainTexture, texture);
        // a mixed draw call has room for one picture texture and one font texture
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

    internal void Collect(DrawList draws, int order)
    {
        if (isOnlySortRenderQueue)
        {
            // what others draw has its vertices in the world
            if (isAdaptClipShader && widgetMaterial.IsAlive() && panel.clipCount is var clips and > 0) panel.WriteClips(widgetMaterial, clips, Matrix.Identity);
            return;
        }
        // a picture that was destroyed while it is shown leaves nothing, not a white square
        if (mesh.VertexCount == 0 || !isMixed && mainTexture is not null && !mainTexture.IsAlive() || Prepare() is not { } material) return;
        foreach (var widget in widgets) widget.onDraw?.Invoke(material);
        draws.Add(mesh, panel.Transform.LocalToWorld, material, order: order);
    }

    /// <summary>The own material as it has to be for the next picture; null where no shader is found.</summary>
    Material? Prepare()
    {
        var clips = isAdaptClipShader ? panel.clipCount : 0;
        var wanted = shader.IsAlive() ? shader : KivuShaderLoader.LoadShader(WidgetShaders.Picture);
        if (!wanted.IsAlive()) return null;
        if (ownMaterial is null || !ReferenceEquals(shownShader, wanted) || shownClips != clips || !ReferenceEquals(shownBase, widgetMaterial))
        {
            (shownShader, shownClips, shownBase) = (wanted, clips, widgetMaterial);
            ownMaterial ??= new(wanted) { Name = "UI draw call" };
            if (widgetMaterial.IsAlive()) ownMaterial.CopyFrom(widgetMaterial);
            ownMaterial.Shader = clips == 0 ? wanted
                : KivuShaderLoader.LoadShader(WidgetShaders.ClippedName(wanted.Name, clips, panel.clipping == Clipping.TextureClip)) ?? wanted;
        }
        ownMaterial.RenderQueue = renderQueue;
        ownMaterial.MainTexture = mainTexture;
        if (isMixed) ownMaterial.SetTexture(fontTexture, textureBatchFont);
        if (clips > 0) panel.WriteClips(ownMaterial, clips, panel.Transform.LocalToWorld);
        return ownMaterial;
    }
}
