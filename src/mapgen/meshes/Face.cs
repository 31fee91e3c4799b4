namespace HalfedgeDS;

/// <summary>A polygon of a mesh.</summary>
public struct Face()
{
    /// <summary>One of the half-edges around it.</summary>
    public int heh = -1;
}
