using System.Runtime.CompilerServices;

namespace HalfedgeDS;

/// <summary>The two half-edges between the same vertices.</summary>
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
