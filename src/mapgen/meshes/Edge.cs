using System.Runtime.CompilerServices;

namespace HalfedgeDS;

/// <summary>An edge of a mesh. It consists of two half-edges, which connect the same vertices in opposite directions.</summary>
public struct Edge()
{
    public Pair halfedges = UnlinkedPair;

    /// <summary>Two half-edges without links, which each new edge starts with.</summary>
    static readonly Pair UnlinkedPair = CreateUnlinkedPair();

    static Pair CreateUnlinkedPair()
    {
        Pair pair = default;
        pair[0] = pair[1] = new();
        return pair;
    }

    /// <summary>An array of two half-edges that is stored inside the edge.</summary>
    [InlineArray(2)]
    public struct Pair
    {
        Halfedge first;
    }
}
