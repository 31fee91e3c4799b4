namespace Trelm.Engine;

/// <summary>
/// Base class of components that draw a mesh at the position of their object. Renderers share their materials until one of them asks for
/// its own copies through <see cref="Material"/> or <see cref="Materials"/>.
/// </summary>
public abstract class Renderer : Component
{
    static readonly List<Renderer> renderers = [];

    /// <summary>Shader values that take precedence over those of the materials.</summary>
    private protected readonly PropertyTable values = new();

    /// <summary>The bounds in world space, as they were last calculated from the three values below.</summary>
    Bounds bounds;
    Bounds boundsInMesh;
    Mesh? boundsMesh;
    int boundsTransformVersion = -1;

    /// <summary>Index of this renderer in <see cref="renderers"/> while it is enabled.</summary>
    int registryIndex;

    /// <summary>Number of the last frame in which a camera drew this renderer.</summary>
    int lastSeenFrame = int.MinValue;

    /// <summary>True when no other renderer uses the materials of this one.</summary>
    bool ownsMaterials;

    /// <summary>One material for each sub-mesh. Changing such a material affects all renderers that use it.</summary>
    [Serialised]
    public Material?[] SharedMaterials
    {
        get;
        set
        {
            field = value ?? [];
            ownsMaterials = false;
        }
    } = [];

    /// <summary>The first of the <see cref="SharedMaterials"/>, or null when there is none.</summary>
    public Material? SharedMaterial
    {
        get => FirstOf(SharedMaterials);
        set => SharedMaterials = [value, .. SharedMaterials.AsSpan(Math.Min(1, SharedMaterials.Length))];
    }

    /// <summary>
    /// The first material, which belongs to this renderer alone. The first access replaces the shared materials by copies.
    /// </summary>
    public Material? Material
    {
        get => FirstOf(Materials);
        set
        {
            SharedMaterial = value;
            ownsMaterials = true;
        }
    }

    /// <summary>All materials, which belong to this renderer alone. The first access replaces the shared materials by copies.</summary>
    public Material?[] Materials
    {
        get
        {
            if (ownsMaterials) return SharedMaterials;
            SharedMaterials = Array.ConvertAll(SharedMaterials, static material => material == null ? null : CopyOf(material));
            ownsMaterials = true;
            return SharedMaterials;
        }
        set
        {
            SharedMaterials = value;
            ownsMaterials = true;
        }
    }

    [Serialised] public bool CastsShadows { get; set; } = true;
    [Serialised] public bool ReceivesShadows { get; set; } = true;

    /// <summary>Drawing order within one render queue: lower values are drawn first.</summary>
    [Serialised] public int SortingOrder { get; set; }

    /// <summary>Bounding box of the mesh in world space.</summary>
    public Bounds Bounds
    {
        get
        {
            var mesh = Geometry;
            if (mesh == null) return new(Transform.Position, Vector3.Zero);

            // Recalculate the bounds only when the object was moved or the mesh has changed.
            var isUpToDate = boundsTransformVersion == Transform.Version && boundsMesh! == mesh && boundsInMesh == mesh.Bounds;
            if (isUpToDate) return bounds;
            boundsTransformVersion = Transform.Version;
            boundsMesh = mesh;
            boundsInMesh = mesh.Bounds;
            bounds = mesh.Bounds.Transformed(IsInWorld ? Matrix.Identity : Transform.LocalToWorld);
            return bounds;
        }
    }

    /// <summary>
    /// True when a camera drew this renderer in the last frame. While nobody can see the window, the last frame that was seen counts.
    /// </summary>
    public bool IsVisible => IsLive && lastSeenFrame >= Math.Min(Clock.Frame - 1, Graphics.LastWatchedFrame);

    /// <summary>The mesh to draw, or null when there is none.</summary>
    private protected abstract Mesh? Geometry { get; }

    /// <summary>
    /// Sets shader values that take precedence over those of the materials. The block is copied. Null or an empty block removes the values.
    /// </summary>
    public void SetBlock(PropertyBlock? block)
    {
        if (block is null) values.Clear();
        else values.CopyFrom(block.Table);
    }

    /// <summary>Copies the shader values that were set with <see cref="SetBlock"/> to a block.</summary>
    public void GetBlock(PropertyBlock block) => block.Table.CopyFrom(values);

    /// <summary>Adds a draw of one sub-mesh with another material. Returns false when there is no mesh to draw.</summary>
    internal bool Describe(DrawList draws, Material material, int subMesh)
    {
        Prepare(camera: null);
        var mesh = Geometry;
        if (mesh == null) return false;
        draws.Add(mesh, Place, material, draws.Copy(values), subMesh, SortingOrder);
        draws.Last.Skinned = IsSkinned;
        return true;
    }

    /// <summary>Updates the mesh before it is drawn. The camera is null when a command buffer draws the renderer.</summary>
    private protected virtual void Prepare(Camera? camera) { }

    /// <summary>Converts from the space of the vertices to world space.</summary>
    private protected virtual Matrix Place => IsInWorld ? Matrix.Identity : Transform.LocalToWorld;

    /// <summary>True when the vertices are in world space, so that they do not move with the object.</summary>
    private protected virtual bool IsInWorld => false;

    /// <summary>True when bones deform the mesh.</summary>
    private protected virtual bool IsSkinned => false;

    /// <summary>
    /// True when the mesh consists only of quads in world space, with colours and one set of texture coordinates. They can be drawn
    /// together with the quads of other renderers.
    /// </summary>
    private protected virtual bool HasOnlyQuads => false;

    /// <summary>Adds the draws of all renderers that a camera can see.</summary>
    internal static void CollectAll(Camera camera, DrawList draws)
    {
        var frustum = new Frustum(camera.Projection * camera.WorldToCamera);
        var mask = camera.CullingMask;
        for (var i = 0; i < renderers.Count; i++)
        {
            var renderer = renderers[i];
            var isInMask = (mask & 1 << renderer.Object.Layer) != 0;
            if (!isInMask) continue;

            renderer.Prepare(camera);
            var mesh = renderer.Geometry;
            if (mesh == null || !frustum.Sees(renderer.Bounds)) continue;
            renderer.lastSeenFrame = Clock.Frame;
            renderer.Collect(mesh, draws);
        }
    }

    /// <summary>Adds the draws of this renderer: one for each material.</summary>
    private protected virtual void Collect(Mesh mesh, DrawList draws)
    {
        var materials = SharedMaterials;
        var place = Place;
        for (var i = 0; i < materials.Length; i++)
        {
            var material = materials[i];
            if (material == null) continue;
            // If there are more materials than sub-meshes, the remaining materials draw the last sub-mesh again.
            var subMesh = Math.Min(i, mesh.SubMeshCount - 1);
            // Only draws without values of their own can be combined with others, so pass null instead of an empty table.
            draws.Add(mesh, place, material, values.Count == 0 ? null : values, subMesh, SortingOrder);
            // Draws are sorted by their group, so that those with the same material and mesh can be combined. The group consists of the
            // lower 16 bits of both ids. Different pairs can get the same group, which only makes drawing slower.
            draws.Last.Group = (uint)material.Id << 16 | (ushort)mesh.Id;
            draws.Last.Skinned = IsSkinned;
            draws.Last.HasOnlyQuads = HasOnlyQuads;
        }
    }

    protected internal override void OnEnabled()
    {
        registryIndex = renderers.Count;
        renderers.Add(this);
    }

    protected internal override void OnDisabled()
    {
        // The last renderer takes the place of this one, so that the others do not have to move.
        var last = renderers[^1];
        renderers[registryIndex] = last;
        last.registryIndex = registryIndex;
        renderers.RemoveAt(renderers.Count - 1);
    }

    static Material CopyOf(Material material) => new(material) { Name = material.Name + " (Instance)" };

    /// <summary>Returns the first material, or null when it is missing or destroyed.</summary>
    static Material? FirstOf(Material?[] materials)
    {
        var first = materials.Length > 0 ? materials[0] : null;
        // A destroyed object equals null, but operators such as ?? do not know that. So return a real null.
        return first == null ? null : first;
    }
}
