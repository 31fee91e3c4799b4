using HalfedgeDS.Smooth;

namespace HalfedgeDS;

/// <summary>
/// Splits edges and faces, and computes positions for Loop subdivision, which turns a triangle mesh into a finer and smoother one.
/// </summary>
/// <remarks>
/// To refine a whole mesh, first compute the new positions of all vertices (<see cref="Smooth"/>) and edges
/// (<see cref="ComputeMidPoint"/>). Then split every edge (<see cref="SplitEdge"/>), and cut off the old corners of each face
/// (<see cref="CornerCutting"/>).
/// </remarks>
public static class HalfedgeUtils
{
    /// <summary>
    /// Splits an edge with a new vertex in its middle. Returns the half-edge from the new vertex to the end of the old edge.
    /// </summary>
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

    /// <summary>
    /// Cuts off the corner of a face in which a half-edge starts. Returns the triangle that was cut off, or -1 when the half-edge belongs
    /// to no face.
    /// </summary>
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

    /// <summary>Computes the position of the vertex that will split an edge, so that the refined surface is smooth.</summary>
    public static Vector3 ComputeMidPoint(this PolyMesh m, int heh)
    {
        var opposite = heh ^ 1;
        var sum = m.GetPoint(m.GetEndVertexH(heh)) + m.GetPoint(m.GetEndVertexH(opposite));
        return m.IsBoundaryEdge(heh >> 1) ? sum / 2f
            : (3f * sum + m.GetPoint(m.GetEndVertexH(m.GetNextHalfedgeH(heh))) + m.GetPoint(m.GetEndVertexH(m.GetNextHalfedgeH(opposite)))) / 8f;
    }

    /// <summary>
    /// Computes the position to which an existing vertex has to move, so that the refined surface is smooth. Returns false for a vertex
    /// without edges.
    /// </summary>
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
