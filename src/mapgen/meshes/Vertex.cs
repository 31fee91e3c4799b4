namespace HalfedgeDS;

/// <summary>A corner of a mesh.</summary>
public struct Vertex()
{
    /// <summary>
    /// A half-edge that starts at this vertex, on the boundary of the mesh if possible. It is -1 while the vertex has no edges.
    /// </summary>
    public int heh = -1;
}
