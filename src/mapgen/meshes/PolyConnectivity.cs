namespace HalfedgeDS;

/// <summary>
/// A mesh of polygons to which vertices and faces can be added. This class keeps the links between the half-edges consistent. It also
/// ensures that a vertex on the boundary of the mesh refers to an outgoing half-edge on that boundary.
/// </summary>
public class PolyConnectivity : ArrayKernel
{
    /// <summary>
    /// The highest number of steps for a walk around a vertex or a face. If the walk is not back at its start by then, the links are
    /// treated as corrupted.
    /// </summary>
    const int maxIterCount = 32;

    const string iterErrorMsg = "Error: connectivity corrupted: ";

    /// <summary>
    /// Room in <see cref="m_nextCache"/> for each corner of a face. A corner needs at most three links for moved faces
    /// (<see cref="PlanFaceMoves"/>), and at most three for its own sides (<see cref="LinkCorner"/>).
    /// </summary>
    const int LinksPerCorner = 6;

    /// <summary>The sides of the face that is being added. This array is used again for the next face, to avoid allocations.</summary>
    EdgeInfo[] m_edgeData = new EdgeInfo[3];

    /// <summary>
    /// The links that a new face needs: pairs of half-edges of which the second will follow the first. They are recorded here and set only
    /// when the face is sure to fit into the mesh. This array is used again for the next face, to avoid allocations.
    /// </summary>
    NextPair[] m_nextCache = new NextPair[3 * LinksPerCorner];

    /// <summary>Adds a vertex without edges, and returns its handle.</summary>
    public int AddVertex() => NewVertex();

    /// <summary>
    /// Adds a face with the given vertices as its corners. Returns the new face, or -1 when it does not fit into the mesh. The mesh is then
    /// unchanged.
    /// </summary>
    public int AddFace(params ReadOnlySpan<int> vertexIdx)
    {
        var n = vertexIdx.Length;
        if (n < 3) return -1;
        for (var i = 1; i < n; i++)
        {
            var isUsedTwice = vertexIdx[..i].Contains(vertexIdx[i]);
            if (isUsedTwice) return -1;
        }
        if (m_edgeData.Length != n)
        {
            m_edgeData = new EdgeInfo[n];
            m_nextCache = new NextPair[LinksPerCorner * n];
        }

        // Check whether the face fits. Nothing in the mesh changes before this is certain.
        if (!FindExistingSides(vertexIdx)) return -1;
        var linkCount = 0;
        // At each corner, no other face may lie between the two sides of the new one. Such faces get another place in the order of the
        // faces around the vertex. If there is no other place, the new face does not fit. The vertices keep their positions.
        if (!PlanFaceMoves(ref linkCount)) return -1;

        // Create the missing sides and the face, and then set all links at once.
        for (var i = 0; i < n; i++)
            if (m_edgeData[i].is_new) m_edgeData[i].heh = NewEdge(vertexIdx[i], vertexIdx[(i + 1) % n]);
        var fh = NewFace();
        // The face refers to its last side, which ends at the first corner. So GetFaceVertices() returns the corners in the given order.
        SetHalfedgeFaceH(fh, m_edgeData[n - 1].heh);
        for (var i = 0; i < n; i++)
        {
            var next = (i + 1) % n;
            LinkCorner(vertexIdx[next], m_edgeData[i], ref m_edgeData[next], ref linkCount);
            SetFaceH(m_edgeData[i].heh, fh);
        }
        foreach (var (from, to) in m_nextCache.AsSpan(0, linkCount)) SetNextHalfedgeH(from, to);
        // A vertex on the boundary of the mesh has to refer to a half-edge on the boundary. Where the new face has taken this half-edge
        // from the boundary, choose another one.
        for (var i = 0; i < n; i++)
            if (m_edgeData[i].needs_adjust) AdjustOutgoingHalfedge(vertexIdx[i]);
        return fh;
    }

    /// <summary>Adds several faces. Returns them in the same order, with -1 for each face that does not fit into the mesh.</summary>
    public int[] AddFaces(IEnumerable<IEnumerable<int>> faces) => [.. faces.Select(face => AddFace([.. face]))];

    /// <summary>Adds several faces that have the same number of corners.</summary>
    /// <param name="faces">The corners of all faces, one face after the other.</param>
    /// <param name="stride">Number of corners of each face.</param>
    public void AddFaces(ReadOnlySpan<int> faces, int stride)
    {
        for (; faces.Length >= stride; faces = faces[stride..]) AddFace(faces[..stride]);
    }

    /// <summary>Returns the half-edge from one vertex to another, or -1 when no edge connects them.</summary>
    public int FindHalfedge(int vh0, int vh1)
    {
        // Go through the half-edges that start at the first vertex. The opposite of half-edge t is t ^ 1. It leads back to this vertex, so
        // the one that follows it starts there again.
        int first = GetHalfedgeVertexH(vh0), t = first;
        while (t >= 0)
        {
            ref var halfedge = ref GetHalfedge(t);
            if (halfedge.vh == vh1) return t;
            t = GetNextHalfedgeH(t ^ 1);
            if (t == first) break;
        }
        return -1;
    }

    /// <summary>Makes a vertex refer to an outgoing half-edge on the boundary of the mesh, if it has one.</summary>
    public void AdjustOutgoingHalfedge(int vh)
    {
        // Go through the half-edges that start at the vertex. The opposite of half-edge t is t ^ 1, which leads
        // back to the vertex. So the half-edge after t ^ 1 starts at the vertex again.
        int first = GetHalfedgeVertexH(vh), t = first;
        while (t >= 0)
        {
            if (IsBoundaryHalfedge(t))
            {
                SetHalfedgeVertexH(vh, t);
                return;
            }
            t = GetNextHalfedgeH(t ^ 1);
            if (t == first) return;
        }
    }

    /// <summary>Returns the half-edges that start at a vertex.</summary>
    public IEnumerable<int> GetVertexCirculartor(int vh) => Walk(GetHalfedgeVertexH(vh), t => GetNextHalfedgeH(t ^ 1));

    /// <inheritdoc cref="GetVertexCirculartor"/>
    public IEnumerable<int> GetVertexOHalfedgeIter(int vh) => GetVertexCirculartor(vh);

    /// <summary>Returns the half-edges that end at the same vertex as the given one, which comes first.</summary>
    public IEnumerable<int> GetHalfedgeCirculator(int heh) => Walk(heh, t => GetNextHalfedgeH(t) ^ 1);

    /// <summary>Returns the half-edges that end at a vertex.</summary>
    public IEnumerable<int> GetVertexIHalfedgeIter(int vh) => GetHalfedgeVertexH(vh) is >= 0 and var h ? GetHalfedgeCirculator(h ^ 1) : [];

    /// <summary>Returns the half-edges around a face.</summary>
    public IEnumerable<int> GetFaceCirculator(int fh) => GetFaceHalfedgeCirculator(GetHalfedgeFaceH(fh));

    /// <inheritdoc cref="GetFaceCirculator"/>
    public IEnumerable<int> GetFaceHalfedgeIter(int fh) => GetFaceCirculator(fh);

    /// <summary>
    /// Returns the half-edges around the same face as the given one, or along the same boundary. The given one comes first.
    /// </summary>
    public IEnumerable<int> GetFaceHalfedgeCirculator(int heh) => Walk(heh, GetNextHalfedgeH);

    /// <summary>Returns the vertices at the corners of a face.</summary>
    public IEnumerable<int> GetFaceVertexIter(int fh) => GetFaceCirculator(fh).Select(GetEndVertexH);

    /// <summary>Returns the vertices that are connected to a vertex by an edge.</summary>
    public IEnumerable<int> GetVertexVertexIter(int vh) => GetVertexCirculartor(vh).Select(GetEndVertexH);

    /// <summary>Returns the faces that have a vertex as their corner.</summary>
    public IEnumerable<int> GetVertexFaceIter(int vh)
    {
        var halfedges = Walk(GetHalfedgeVertexH(vh), t => GetNextHalfedgeH(t ^ 1), report: LogKind.Info);
        return halfedges.Select(GetFaceH).Where(Extension.isValidHandle);
    }

    public int[] GetFaceVertices(int fh) => [.. GetFaceVertexIter(fh)];
    public int[] GetFaceHalfedges(int fh) => [.. GetFaceHalfedgeIter(fh)];
    public int[] GetVertexVertices(int vh) => [.. GetVertexVertexIter(vh)];
    public int[] GetVertexOHalfedges(int vh) => [.. GetVertexOHalfedgeIter(vh)];
    public int[] GetVertexIHalfedges(int vh) => [.. GetVertexIHalfedgeIter(vh)];
    public int[] GetVertexFaces(int vh) => [.. GetVertexFaceIter(vh)];

    /// <summary>
    /// Returns half-edges from a start on, until the step leads back to the start. Logs an error and ends when this takes too many steps.
    /// </summary>
    IEnumerable<int> Walk(int start, Func<int, int> step, LogKind report = LogKind.Error)
    {
        var t = start;
        for (var steps = 1; (uint)t < (uint)halfedgeCount; steps++)
        {
            yield return t;
            t = step(t);
            if (t == start) yield break;
            if (steps < maxIterCount) continue;
            Log.Write(iterErrorMsg + start, report);
            yield break;
        }
    }

    /// <summary>
    /// Finds out which sides of the new face exist already. Returns false when the face cannot be added between these vertices.
    /// </summary>
    bool FindExistingSides(ReadOnlySpan<int> corners)
    {
        for (var i = 0; i < corners.Length; i++)
        {
            // A vertex that is surrounded by faces has no room for another one.
            if (!IsBoundaryVertex(corners[i])) return false;
            var h = FindHalfedge(corners[i], corners[(i + 1) % corners.Length]);
            m_edgeData[i] = new() { heh = h, is_new = h < 0 };
            // A half-edge can belong to only one face.
            if (h >= 0 && !IsBoundaryHalfedge(h)) return false;
        }
        return true;
    }

    /// <summary>
    /// Plans how existing faces make room for the new one. If there are faces between its two sides at a corner, they get another place in
    /// the order of the faces around the vertex. Returns false when there is no other place.
    /// </summary>
    /// <remarks>
    /// The example shows the half-edges around a vertex in their order. The new face has the sides "before" and "after", which end and
    /// start at the vertex. Each bar is a gap, where no face lies:
    /// <code>
    /// before | firstMoved ... lastMoved | after ... gapStart | gapEnd ...
    /// </code>
    /// The faces from "firstMoved" to "lastMoved" move to the gap between "gapStart" and "gapEnd". Then the new face fits between "before"
    /// and "after":
    /// <code>
    /// before | after ... gapStart | firstMoved ... lastMoved | gapEnd ...
    /// </code>
    /// </remarks>
    /// <param name="linkCount">
    /// Number of links in <see cref="m_nextCache"/>. This method adds links there, but does not set them yet.
    /// </param>
    bool PlanFaceMoves(ref int linkCount)
    {
        for (var i = 0; i < m_edgeData.Length; i++)
        {
            EdgeInfo before = m_edgeData[i], after = m_edgeData[(i + 1) % m_edgeData.Length];
            // LinkCorner() places a new side directly next to the other one, so there is never a face between them.
            if (before.is_new || after.is_new) continue;
            var hasFacesBetween = GetNextHalfedgeH(before.heh) != after.heh;
            if (!hasFacesBetween) continue;

            // Other faces lie where the new face belongs, so search for another gap to which they can move. Go around the vertex, beginning
            // behind the side `after`, to the next half-edge that ends at the vertex and belongs to no face. The opposite of half-edge h is
            // h ^ 1.
            var gapStart = after.heh ^ 1;
            do
            {
                gapStart = GetNextHalfedgeH(gapStart) ^ 1;
            }
            while (!IsBoundaryHalfedge(gapStart));
            // The search has led once around the vertex, so there is no other gap.
            if (gapStart == before.heh) return false;

            var firstMoved = GetNextHalfedgeH(before.heh);
            var lastMoved = GetPrevHalfedgeH(after.heh);
            var gapEnd = GetNextHalfedgeH(gapStart);
            // Insert the moved faces between gapStart and gapEnd.
            m_nextCache[linkCount++] = new(gapStart, firstMoved);
            m_nextCache[linkCount++] = new(lastMoved, gapEnd);
            // Without these faces, `after` follows directly behind `before`.
            m_nextCache[linkCount++] = new(before.heh, after.heh);
        }
        return true;
    }

    /// <summary>
    /// Records the links at a corner of the new face, and updates the half-edge to which the vertex refers. This half-edge has to lie on
    /// the boundary of the mesh.
    /// </summary>
    /// <remarks>
    /// <see cref="AddFace"/> sets the links only when all corners are done, because each corner has to read the old ones.
    /// </remarks>
    /// <param name="vh">The vertex at the corner.</param>
    /// <param name="before">The side of the new face that ends at the vertex.</param>
    /// <param name="after">The side of the new face that starts at the vertex.</param>
    /// <param name="linkCount">Number of links in <see cref="m_nextCache"/>, where this method adds new ones.</param>
    void LinkCorner(int vh, EdgeInfo before, ref EdgeInfo after, ref int linkCount)
    {
        // The half-edges on the outside go in the opposite direction, so they meet the vertex in the opposite order:
        //
        //     new face  ^ |
        //         after | | outerPrev
        //     before    | v
        //     --------> vh
        //     <--------
        //     outerNext
        int outerPrev = after.heh ^ 1, outerNext = before.heh ^ 1;
        switch (before.is_new, after.is_new)
        {
            case (false, false):
                // Both sides existed before, and PlanFaceMoves() has ensured that they follow each other. A vertex on the boundary of the
                // mesh has to refer to a half-edge there. If it refers to `after`, which now belongs to the new face, AddFace() has to
                // choose another one.
                after.needs_adjust = GetHalfedgeVertexH(vh) == after.heh;
                return;
            case (true, false):
                // Only `before` is new. `after` was part of the mesh's boundary until now, and outerNext takes its place at this vertex.
                m_nextCache[linkCount++] = new(GetPrevHalfedgeH(after.heh), outerNext);
                SetHalfedgeVertexH(vh, outerNext);
                break;
            case (false, true):
                // Only `after` is new. `before` was part of the mesh's boundary until now, and outerPrev takes its place at this vertex.
                var boundaryNext = GetNextHalfedgeH(before.heh);
                m_nextCache[linkCount++] = new(outerPrev, boundaryNext);
                SetHalfedgeVertexH(vh, boundaryNext);
                break;
            case (true, true) when GetHalfedgeVertexH(vh) is >= 0 and var boundary:
                // Other faces already use the vertex, so insert the new sides into the boundary of the mesh there.
                m_nextCache[linkCount++] = new(GetPrevHalfedgeH(boundary), outerNext);
                m_nextCache[linkCount++] = new(outerPrev, boundary);
                break;
            default:
                // No other face uses the vertex, so the outer half-edges of the two sides follow each other.
                SetHalfedgeVertexH(vh, outerNext);
                m_nextCache[linkCount++] = new(outerPrev, outerNext);
                break;
        }
        m_nextCache[linkCount++] = new(before.heh, after.heh);
    }

    /// <summary>A side of the face that is being added to the mesh.</summary>
    struct EdgeInfo
    {
        public int heh;
        public bool is_new;

        /// <summary>
        /// True when the vertex at the start of this side has to refer to another half-edge. The vertex refers to this side, which is no
        /// longer on the boundary of the mesh once the face is added. Vertices on the boundary have to refer to a half-edge there.
        /// </summary>
        public bool needs_adjust;
    }

    /// <summary>Two half-edges of which the second will follow the first.</summary>
    readonly record struct NextPair(int heh0, int heh1);
}
