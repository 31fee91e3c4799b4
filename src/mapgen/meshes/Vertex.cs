namespace HalfedgeDS;

/// <summary>A corner of a mesh.</summary>
public struct Vertex()
{
    /// <summary>A half-edge that leaves it: one on the boundary if there is any, -1 while nothing does.</summary>
    public int heh = -1;
}
