namespace HalfedgeDS;

/// <summary>A polygon of a mesh.</summary>
public struct Face()
{
    /// <summary>One of the half-edges around the face.</summary>
    public int heh = -1;
}
