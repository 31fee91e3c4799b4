namespace Trelm.Engine;

/// <summary>One part of a mesh to be drawn once, or once for each instance.</summary>
struct Draw
{
    public Mesh Mesh;
    public Material Material;
    public Matrix Place;

    /// <summary>The draw's own shader values, and those of its instances.</summary>
    public PropertyTable? Values;

    /// <summary>The only camera that sees it; null for all.</summary>
    public Camera? Camera;

    public int SubMesh, Layer;

    /// <summary>-1 draws all passes.</summary>
    public int Pass;

    /// <summary>0 for a plain draw, which stands at <see cref="Place"/>.</summary>
    public int Instances;

    /// <summary>Within one render queue, lower ones come first.</summary>
    public int Order;

    /// <summary>Covers the target whatever depths it holds.</summary>
    public bool CoversAll;

    /// <summary>The values hold a pose for the mesh's bones.</summary>
    public bool Skinned;

    /// <summary>Nothing but coloured squares that stand in the world already: it can share a mesh with its neighbours.</summary>
    public bool Squares;

    /// <summary>Brings opaque draws together that share material and mesh; those with 0 keep the order they came in, before all others.</summary>
    public uint Group;
}
