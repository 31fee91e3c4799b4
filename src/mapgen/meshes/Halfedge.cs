namespace HalfedgeDS;

/// <summary>One of the two directions of an edge. A half-edge starts at the vertex where the opposite half-edge ends.</summary>
public struct Halfedge()
{
    /// <summary>The next half-edge around the same face, or along the boundary of the mesh.</summary>
    public int next = -1;

    /// <summary>The previous half-edge around the same face, or along the boundary of the mesh.</summary>
    public int prev = -1;

    /// <summary>The face to which the half-edge belongs, or -1 on the boundary of the mesh.</summary>
    public int fh = -1;

    /// <summary>The vertex at which the half-edge ends.</summary>
    public int vh = -1;
}
