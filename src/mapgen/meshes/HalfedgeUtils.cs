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
        // These are the two half-edges of the edge.
        int forward = 2 * eh, backward = forward + 1;
        int start = m.GetEndVertexH(backward), end = m.GetEndVertexH(forward);
        var middle = m.AddVertex((m.GetPoint(end) + m.GetPoint(start)) * 0.5f);

        // The old edge now connects the start with the middle, and a new edge connects the middle with the end.
        var beforeBackward = m.GetPrevHalfedgeH(backward);
        int newForward = m.NewEdge(middle, end), newBackward = newForward ^ 1;
        m.SetVertexH(forward, middle);
        m.SetNextHalfedgeH(beforeBackward, newBackward);
        m.SetNextHalfedgeH(newForward, m.GetNextHalfedgeH(forward));
        m.SetNextHalfedgeH(forward, newForward);
        m.SetNextHalfedgeH(newBackward, backward);

        // The new half-edges belong to the same faces as the old ones. Each face now refers to the half-edge that ends at the new vertex,
        // so a list of the face's corners begins there.
        var backwardFace = m.GetFaceH(backward);
        m.SetFaceH(newBackward, backwardFace);
        if (backwardFace >= 0) m.SetHalfedgeFaceH(backwardFace, newBackward);
        var forwardFace = m.GetFaceH(forward);
        m.SetFaceH(newForward, forwardFace);
        if (forwardFace >= 0) m.SetHalfedgeFaceH(forwardFace, forward);

        // Each vertex refers to a half-edge that starts there. `backward` now starts in the middle, so the end needs another one. On the
        // boundary of the mesh, AdjustOutgoingHalfedge() then chooses a half-edge that lies there.
        m.SetHalfedgeVertexH(middle, newForward);
        m.SetHalfedgeVertexH(end, newBackward);
        m.AdjustOutgoingHalfedge(middle);
        m.AdjustOutgoingHalfedge(end);
        return newForward;
    }

    /// <summary>
    /// Cuts off a corner of a face: the corner at the start of the given half-edge. Returns the triangle that was cut off, or -1 when the
    /// half-edge belongs to no face.
    /// </summary>
    public static int CornerCutting(this PolyMesh m, int heh)
    {
        var face = m.GetFaceH(heh);
        if (face < 0) return -1;
        var next = m.GetNextHalfedgeH(heh);
        var previous = m.GetPrevHalfedgeH(heh);
        var beforePrevious = m.GetPrevHalfedgeH(previous);

        // A new edge separates the triangle from the rest of the face. Each of the two gets one of its half-edges.
        var triangleSide = m.NewEdge(m.GetEndVertexH(heh), m.GetEndVertexH(beforePrevious));
        var faceSide = triangleSide ^ 1;
        var triangle = m.NewFace();

        // In the rest of the face, the new edge replaces the two half-edges at the corner.
        m.SetNextHalfedgeH(faceSide, next);
        m.SetNextHalfedgeH(beforePrevious, faceSide);
        m.SetFaceH(faceSide, face);
        m.SetHalfedgeFaceH(face, faceSide);

        // The triangle consists of `heh`, the new edge and `previous`.
        m.SetNextHalfedgeH(heh, triangleSide);
        m.SetNextHalfedgeH(triangleSide, previous);
        m.SetFaceH(heh, triangle);
        m.SetFaceH(previous, triangle);
        m.SetFaceH(triangleSide, triangle);
        m.SetHalfedgeFaceH(triangle, heh);
        return triangle;
    }

    /// <summary>Computes the position of the vertex that will split an edge, so that the refined surface is smooth.</summary>
    public static Vector3 ComputeMidPoint(this PolyMesh m, int heh)
    {
        // The two half-edges of edge n have the numbers 2 * n and 2 * n + 1.
        int edge = heh >> 1, opposite = heh ^ 1;
        var sumOfEnds = m.GetPoint(m.GetEndVertexH(heh)) + m.GetPoint(m.GetEndVertexH(opposite));
        if (m.IsBoundaryEdge(edge)) return sumOfEnds / 2f;

        // By the rules of Loop subdivision, each end of the edge has a weight of 3/8, and the third corner of each adjacent triangle 1/8.
        var thirdCorner = m.GetPoint(m.GetEndVertexH(m.GetNextHalfedgeH(heh)));
        var oppositeThirdCorner = m.GetPoint(m.GetEndVertexH(m.GetNextHalfedgeH(opposite)));
        return (3f * sumOfEnds + thirdCorner + oppositeThirdCorner) / 8f;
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
            // By the rules of Loop subdivision, the vertex has a weight of 6/8, and each of its two neighbours along the boundary 1/8. The
            // half-edge h starts at the vertex and runs along the boundary, so it leads to the first of these neighbours.
            var next = m.GetPoint(m.GetEndVertexH(h));
            var previous = m.GetPoint(m.GetStartVertexH(m.GetPrevHalfedgeH(h)));
            p = (6f * m.GetPoint(vh) + next + previous) / 8f;
            return true;
        }
        var neighbourCount = 0;
        foreach (var neighbour in m.GetVertexVertexIter(vh))
        {
            p += m.GetPoint(neighbour);
            neighbourCount++;
        }
        // The first weight is that of the vertex itself, and the second one that of each neighbour.
        var weight = SmoothUtils.loopWeights[neighbourCount];
        p = p * weight.second + m.GetPoint(vh) * weight.first;
        return true;
    }
}
