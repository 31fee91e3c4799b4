namespace HalfedgeDS;

/// <summary>One of an edge's two directions. It begins where the opposite one ends.</summary>
public struct Halfedge()
{
    /// <summary>Its neighbours on the way around its face, or along the boundary.</summary>
    public int next = -1, prev = -1;

    /// <summary>The face beside it, -1 on the boundary.</summary>
    public int fh = -1;

    /// <summary>The vertex that it leads to.</summary>
    public int vh = -1;
}
