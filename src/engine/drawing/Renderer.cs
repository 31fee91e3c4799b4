namespace Trelm.Engine;

/// <summary>A component that shows a mesh at its object's place. Materials are shared until somebody asks for an own one.</summary>
public abstract class Renderer : Component
{
    static readonly List<Renderer> renderers = [];

    private protected readonly PropertyTable values = new();
    Bounds bounds, boundsSource;
    Mesh? boundsMesh;
    int slot, boundsVersion = -1, seenIn = int.MinValue;
    bool ownsMaterials;

    /// <summary>One material for each part of the mesh; changing one changes everybody who uses it.</summary>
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

    public Material? SharedMaterial
    {
        get => SharedMaterials.Length > 0 && SharedMaterials[0] is { } first && first != null ? first : null;
        set => SharedMaterials = [value, .. SharedMaterials.AsSpan(Math.Min(1, SharedMaterials.Length))];
    }

    /// <summary>The first material as this renderer's own: reading it makes copies for it once.</summary>
    public Material? Material
    {
        get => Materials is [{ } first, ..] && first != null ? first : null;
        set
        {
            SharedMaterial = value;
            ownsMaterials = true;
        }
    }

    /// <summary>All materials as this renderer's own.</summary>
    public Material?[] Materials
    {
        get
        {
            if (ownsMaterials) return SharedMaterials;
            SharedMaterials = Array.ConvertAll(SharedMaterials, static material => material == null ? null : new Material(material) { Name = material.Name + " (Instance)" });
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

    /// <summary>Within one render queue, lower ones are drawn first.</summary>
    [Serialised] public int SortingOrder { get; set; }

    /// <summary>A box in the world around everything it shows.</summary>
    public Bounds Bounds
    {
        get
        {
            if (Geometry is not { } mesh || mesh == null) return new(Transform.Position, Vector3.Zero);
            // worked out again only after a move or a change of the mesh
            if (boundsVersion != Transform.Version || boundsMesh! != mesh || boundsSource != mesh.Bounds)
            {
                (boundsVersion, boundsMesh, boundsSource) = (Transform.Version, mesh, mesh.Bounds);
                bounds = mesh.Bounds.Transformed(IsInWorld ? Matrix.Identity : Transform.LocalToWorld);
            }
            return bounds;
        }
    }

    /// <summary>Seen by some camera in the last picture.</summary>
    public bool IsVisible => IsLive && seenIn >= Math.Min(Clock.Frame - 1, Graphics.WatchedIn);

    private protected abstract Mesh? Geometry { get; }

    /// <summary>Copies the block's values: they win over those of the materials. Null or an empty one takes them away.</summary>
    public void SetBlock(PropertyBlock? block)
    {
        if (block is null) values.Clear();
        else values.CopyFrom(block.Table);
    }

    /// <summary>Fills the block with this renderer's own values.</summary>
    public void GetBlock(PropertyBlock block) => block.Table.CopyFrom(values);

    /// <summary>Adds the draw of one part through another material; false where there is nothing to draw.</summary>
    internal bool Describe(DrawList draws, Material material, int subMesh)
    {
        Prepare(null);
        if (Geometry is not { } mesh || mesh == null) return false;
        draws.Add(mesh, Place, material, draws.Copy(values), subMesh, SortingOrder);
        draws.Last.Skinned = IsSkinned;
        return true;
    }

    /// <summary>Brings the geometry up to date for a camera, or for none in particular.</summary>
    private protected virtual void Prepare(Camera? camera) { }

    private protected virtual Matrix Place => IsInWorld ? Matrix.Identity : Transform.LocalToWorld;

    /// <summary>The geometry stands in the world and does not move with the object.</summary>
    private protected virtual bool IsInWorld => false;
    private protected virtual bool IsSkinned => false;

    /// <summary>The geometry is nothing but squares with colours and one pair of texture coordinates.</summary>
    private protected virtual bool IsSquares => false;

    internal static void CollectAll(Camera camera, DrawList draws)
    {
        var frustum = new Frustum(camera.Projection * camera.WorldToCamera);
        var mask = camera.CullingMask;
        for (var i = 0; i < renderers.Count; i++)
        {
            var renderer = renderers[i];
            if ((mask & 1 << renderer.Object.Layer) == 0) continue;
            renderer.Prepare(camera);
            if (renderer.Geometry is not { } mesh || mesh == null || !frustum.Sees(renderer.Bounds)) continue;
            renderer.seenIn = Clock.Frame;
            renderer.Collect(mesh, draws);
        }
    }

    private protected virtual void Collect(Mesh mesh, DrawList draws)
    {
        var materials = SharedMaterials;
        var place = Place;
        for (var i = 0; i < materials.Length; i++)
        {
            var material = materials[i];
            if (material == null) continue;
            // more materials than parts: the rest go over the last part again
            draws.Add(mesh, place, material, values.Count == 0 ? null : values, Math.Min(i, mesh.SubMeshCount - 1), SortingOrder);
            // the low halves of both ids: where they meet by chance, nothing but speed is lost
            draws.Last.Group = (uint)material.Id << 16 | (ushort)mesh.Id;
            draws.Last.Skinned = IsSkinned;
            draws.Last.Squares = IsSquares;
        }
    }

    protected internal override void OnEnabled()
    {
        slot = renderers.Count;
        renderers.Add(this);
    }

    protected internal override void OnDisabled()
    {
        var last = renderers[^1];
        renderers[slot] = last;
        last.slot = slot;
        renderers.RemoveAt(renderers.Count - 1);
    }
}
