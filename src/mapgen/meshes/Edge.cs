using System.Runtime.CompilerServices;

namespace HalfedgeDS;

/// <summary>An edge of a mesh. It consists of two half-edges, which connect the same vertices in opposite directions.</summary>
public struct Edge()
{
    public Pair halfedges = Fresh;

    static readonly Pair Fresh = MakeFresh();

    static Pair MakeFresh()
    {
        Pair pair = default;
        pair[0] = pair[1] = new();
        return pair;
    }

    [InlineArray(2)]
    public struct Pair
    {
        Halfedge first;
    }
}
