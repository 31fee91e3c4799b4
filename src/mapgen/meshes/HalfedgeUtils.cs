using HalfedgeDS.Smooth;

namespace HalfedgeDS;

/// <summary>Cuts edges and corners, and finds the points of the next finer, rounder mesh.</summary>
/// <remarks>To refine a whole mesh, work out the new points of all its vertices and edges, split every edge, then cut each face's old corners.</remarks>
public static class HalfedgeUtils
{
    /// <summary>Puts a vertex into the middle of an edge: the half-edge from there to the old end.</summary>
    public static int SplitEdge(this PolyMesh m, int eh)
    {
        int h = 2 * eh, o = h + 1, end = m.GetEndVertexH(h), start = m.GetEndVertexH(o);
        var middle = m.AddVertex((m.GetPoint(end) + m.GetPoint(start)) * 0.5f);
        var before = m.GetPrevHalfedgeH(o);
        int e = m.NewEdge(middle, end), t = e ^ 1;
        m.SetVertexH(h, middle);
        m.SetNextHalfedgeH(before, t);
        m.SetNextHalfedgeH(e, m.GetNextHalfedgeH(h));
        m.SetNextHalfedgeH(h, e);
        m.SetNextHalfedgeH(t, o);

        if (m.GetFaceH(o) is >= 0 and var behind)
        {
            m.SetFaceH(t, behind);
            m.SetHalfedgeFaceH(behind, t);
        }
        var ahead = m.GetFaceH(h);
        m.SetFaceH(e, ahead);
        if (ahead >= 0) m.SetHalfedgeFaceH(ahead, h);
        m.SetHalfedgeVertexH(middle, e);
        m.SetHalfedgeVertexH(end, t);
        m.AdjustOutgoingHalfedge(middle);
        m.AdjustOutgoingHalfedge(end);
        return e;
    }

    /// <summary>Cuts off the corner in which a half-edge begins: the new triangle, or -1 where the half-edge bounds no face.</summary>
    public static int CornerCutting(this PolyMesh m, int heh)
    {
        var old = m.GetFaceH(heh);
        if (old < 0) return -1;
        int after = m.GetNextHalfedgeH(heh), b = m.GetPrevHalfedgeH(heh), c = m.GetPrevHalfedgeH(b);
        int e = m.NewEdge(m.GetEndVertexH(heh), m.GetEndVertexH(c)), rest = e ^ 1, cut = m.NewFace();

        m.SetNextHalfedgeH(rest, after);
        m.SetNextHalfedgeH(c, rest);
        m.SetFaceH(rest, old);
        m.SetHalfedgeFaceH(old, rest);

        m.SetNextHalfedgeH(heh, e);
        m.SetNextHalfedgeH(e, b);
        m.SetFaceH(heh, cut);
        m.SetFaceH(b, cut);
        m.SetFaceH(e, cut);
        m.SetHalfedgeFaceH(cut, heh);
        return cut;
    }

    /// <summary>Where an edge's new vertex belongs in a smooth surface.</summary>
    public static Vector3 ComputeMidPoint(this PolyMesh m, int heh)
    {
        var opposite = heh ^ 1;
        var sum = m.GetPoint(m.GetEndVertexH(heh)) + m.GetPoint(m.GetEndVertexH(opposite));
        return m.IsBoundaryEdge(heh >> 1) ? sum / 2f
            : (3f * sum + m.GetPoint(m.GetEndVertexH(m.GetNextHalfedgeH(heh))) + m.GetPoint(m.GetEndVertexH(m.GetNextHalfedgeH(opposite)))) / 8f;
    }

    /// <summary>Where a vertex belongs in a smooth surface; false for one that no edge leaves.</summary>
    public static bool Smooth(this PolyMesh m, int vh, out Vector3 p)
    {
        p = default;
        var h = m.GetHalfedgeVertexH(vh);
        if (h < 0) return false;
        if (m.IsBoundaryVertex(vh))
        {
            p = (6f * m.GetPoint(vh) + m.GetPoint(m.GetEndVertexH(h)) + m.GetPoint(m.GetStartVertexH(m.GetPrevHalfedgeH(h)))) / 8f;
            return true;
        }
        var count = 0;
        foreach (var neighbour in m.GetVertexVertexIter(vh))
        {
            p += m.GetPoint(neighbour);
            count++;
        }
        var weight = SmoothUtils.loopWeights[count];
        p = p * weight.second + m.GetPoint(vh) * weight.first;
        return true;
    }
}
