namespace Trelm.Engine;

/// <summary>A request to draw one sub-mesh, either once or as several instances.</summary>
struct Draw
{
    /// <summary>The value of <see cref="Pass"/> that draws all passes of the shader.</summary>
    public const int AllPasses = -1;

    public Mesh Mesh;
    public Material Material;

    /// <summary>Converts from the space of the mesh to world space.</summary>
    public Matrix Place;

    /// <summary>Shader values for this draw alone, including the arrays with one value per instance. Null when there are none.</summary>
    public PropertyTable? Values;

    /// <summary>The only camera that draws this, or null for all cameras.</summary>
    public Camera? Camera;

    public int SubMesh, Layer;

    /// <summary>Index of the shader pass to draw, or <see cref="AllPasses"/>.</summary>
    public int Pass;

    /// <summary>Number of instances, or 0 for a single draw at <see cref="Place"/>.</summary>
    public int Instances;

    /// <summary>Drawing order within one render queue: lower values come first.</summary>
    public int Order;

    /// <summary>True to ignore the depths in the target, so that the draw covers all of it.</summary>
    public bool CoversAll;

    /// <summary>True when <see cref="Values"/> contains bone matrices for the mesh.</summary>
    public bool Skinned;

    /// <summary>
    /// True when the mesh consists only of coloured quads that are already in world space. Such draws can be joined into one mesh.
    /// </summary>
    public bool HasOnlyQuads;

    /// <summary>
    /// Sort key that brings opaque draws with the same material and mesh together. Draws with 0 come before the others and keep the order
    /// in which they were added.
    /// </summary>
    public uint Group;
}
