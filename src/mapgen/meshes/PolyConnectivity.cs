namespace HalfedgeDS;

/// <summary>A mesh of polygons that grows by vertices and faces. Its links always fit together, and a vertex on the boundary names a half-edge there.</summary>
public class PolyConnectivity : ArrayKernel
{
    /// <summary>How many steps a walk takes before it counts the links as broken.</summary>
    const int maxIterCount = 32;

    const string iterErrorMsg = "Error: connectivity corrupted: ";

    // kept from face to face
    EdgeInfo[] m_edgeData = new EdgeInfo[3];
    NextPair[] m_nextCache = new NextPair[18];

    public int AddVertex() => NewVertex();

    /// <summary>The new face, or -1 where none fits: nothing has changed then.</summary>
    public int AddFace(params ReadOnlySpan<int> vertexIdx)
    {
        var n = vertexIdx.Length;
        if (n < 3) return -1;
        for (var i = 1; i < n; i++)
            if (vertexIdx[..i].Contains(vertexIdx[i])) return -1;
        if (m_edgeData.Length != n) (m_edgeData, m_nextCache) = (new EdgeInfo[n], new NextPair[6 * n]);
        if (!FindSides(vertexIdx)) return -1;
        var links = 0;
        if (!PartPatches(ref links)) return -1;

        for (var i = 0; i < n; i++)
            if (m_edgeData[i].is_new) m_edgeData[i].heh = NewEdge(vertexIdx[i], vertexIdx[(i + 1) % n]);
        var fh = NewFace();
        SetHalfedgeFaceH(fh, m_edgeData[n - 1].heh);
        for (var i = 0; i < n; i++)
        {
            var j = (i + 1) % n;
            LinkCorner(vertexIdx[j], m_edgeData[i], ref m_edgeData[j], ref links);
            SetFaceH(m_edgeData[i].heh, fh);
        }
        foreach (var (from, to) in m_nextCache.AsSpan(0, links)) SetNextHalfedgeH(from, to);
        for (var i = 0; i < n; i++)
            if (m_edgeData[i].needs_adjust) AdjustOutgoingHalfedge(vertexIdx[i]);
        return fh;
    }

    /// <summary>Adds polygon after polygon: the faces, -1 for each that didn't fit.</summary>
    public int[] AddFaces(IEnumerable<IEnumerable<int>> faces) => [.. faces.Select(face => AddFace([.. face]))];

    /// <summary>Adds polygons of so many corners each.</summary>
    public void AddFaces(ReadOnlySpan<int> faces, int stride)
    {
        for (; faces.Length >= stride; faces = faces[stride..]) AddFace(faces[..stride]);
    }

    /// <summary>The half-edge from one vertex to another, -1 for none.</summary>
    public int FindHalfedge(int vh0, int vh1)
    {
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

    /// <summary>Lets a vertex name a half-edge on the boundary, if one leaves it.</summary>
    public void AdjustOutgoingHalfedge(int vh)
    {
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

    /// <summary>The half-edges that leave a vertex.</summary>
    public IEnumerable<int> GetVertexCirculartor(int vh) => Walk(GetHalfedgeVertexH(vh), t => GetNextHalfedgeH(t ^ 1));

    /// <inheritdoc cref="GetVertexCirculartor"/>
    public IEnumerable<int> GetVertexOHalfedgeIter(int vh) => GetVertexCirculartor(vh);

    /// <summary>The half-edges that lead to the same vertex, from this one on.</summary>
    public IEnumerable<int> GetHalfedgeCirculator(int heh) => Walk(heh, t => GetNextHalfedgeH(t) ^ 1);

    /// <summary>The half-edges that lead to a vertex.</summary>
    public IEnumerable<int> GetVertexIHalfedgeIter(int vh) => GetHalfedgeVertexH(vh) is >= 0 and var h ? GetHalfedgeCirculator(h ^ 1) : [];

    /// <summary>The half-edges around a face.</summary>
    public IEnumerable<int> GetFaceCirculator(int fh) => GetFaceHalfedgeCirculator(GetHalfedgeFaceH(fh));

    /// <inheritdoc cref="GetFaceCirculator"/>
    public IEnumerable<int> GetFaceHalfedgeIter(int fh) => GetFaceCirculator(fh);

    /// <summary>The half-edges around the same face, or along the same boundary, from this one on.</summary>
    public IEnumerable<int> GetFaceHalfedgeCirculator(int heh) => Walk(heh, GetNextHalfedgeH);

    /// <summary>The corners of a face.</summary>
    public IEnumerable<int> GetFaceVertexIter(int fh) => GetFaceCirculator(fh).Select(GetEndVertexH);

    /// <summary>The neighbours of a vertex.</summary>
    public IEnumerable<int> GetVertexVertexIter(int vh) => GetVertexCirculartor(vh).Select(GetEndVertexH);

    /// <summary>The faces at a vertex.</summary>
    public IEnumerable<int> GetVertexFaceIter(int vh) => Walk(GetHalfedgeVertexH(vh), t => GetNextHalfedgeH(t ^ 1), LogKind.Info).Select(GetFaceH).Where(Extension.isValidHandle);

    public int[] GetFaceVertices(int fh) => [.. GetFaceVertexIter(fh)];
    public int[] GetFaceHalfedges(int fh) => [.. GetFaceHalfedgeIter(fh)];
    public int[] GetVertexVertices(int vh) => [.. GetVertexVertexIter(vh)];
    public int[] GetVertexOHalfedges(int vh) => [.. GetVertexOHalfedgeIter(vh)];
    public int[] GetVertexIHalfedges(int vh) => [.. GetVertexIHalfedgeIter(vh)];
    public int[] GetVertexFaces(int vh) => [.. GetVertexFaceIter(vh)];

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

    /// <summary>Which sides exist already; false where the face can't lie.</summary>
    bool FindSides(ReadOnlySpan<int> corners)
    {
        for (var i = 0; i < corners.Length; i++)
        {
            if (!IsBoundaryVertex(corners[i])) return false;
            var h = FindHalfedge(corners[i], corners[(i + 1) % corners.Length]);
            m_edgeData[i] = new() { heh = h, is_new = h < 0 };
            if (h >= 0 && !IsBoundaryHalfedge(h)) return false;
        }
        return true;
    }

    /// <summary>Where two sides exist that don't follow one another, what lies between them moves to another gap at their vertex.</summary>
    bool PartPatches(ref int links)
    {
        for (var i = 0; i < m_edgeData.Length; i++)
        {
            EdgeInfo before = m_edgeData[i], after = m_edgeData[(i + 1) % m_edgeData.Length];
            if (before.is_new || after.is_new || GetNextHalfedgeH(before.heh) == after.heh) continue;
            var gap = after.heh ^ 1;
            do gap = GetNextHalfedgeH(gap) ^ 1;
            while (!IsBoundaryHalfedge(gap));
            if (gap == before.heh) return false;
            m_nextCache[links++] = new(gap, GetNextHalfedgeH(before.heh));
            m_nextCache[links++] = new(GetPrevHalfedgeH(after.heh), GetNextHalfedgeH(gap));
            m_nextCache[links++] = new(before.heh, after.heh);
        }
        return true;
    }

    /// <summary>Notes how the sides before and after a corner are to be linked; all links are read as they were.</summary>
    void LinkCorner(int vh, EdgeInfo before, ref EdgeInfo after, ref int links)
    {
        int outerPrev = after.heh ^ 1, outerNext = before.heh ^ 1;
        switch (before.is_new, after.is_new)
        {
            case (false, false):
                after.needs_adjust = GetHalfedgeVertexH(vh) == after.heh;
                return;
            case (true, false):
                m_nextCache[links++] = new(GetPrevHalfedgeH(after.heh), outerNext);
                SetHalfedgeVertexH(vh, outerNext);
                break;
            case (false, true):
                var follows = GetNextHalfedgeH(before.heh);
                m_nextCache[links++] = new(outerPrev, follows);
                SetHalfedgeVertexH(vh, follows);
                break;
            case (true, true) when GetHalfedgeVertexH(vh) is >= 0 and var boundary:
                m_nextCache[links++] = new(GetPrevHalfedgeH(boundary), outerNext);
                m_nextCache[links++] = new(outerPrev, boundary);
                break;
            default:
                SetHalfedgeVertexH(vh, outerNext);
                m_nextCache[links++] = new(outerPrev, outerNext);
                break;
        }
        m_nextCache[links++] = new(before.heh, after.heh);
    }

    /// <summary>A side of the face that is being added.</summary>
    struct EdgeInfo
    {
        public int heh;
        public bool is_new;

        /// <summary>The vertex at its beginning has to name another half-edge.</summary>
        public bool needs_adjust;
    }

    /// <summary>A link to be made once the face is sure to fit.</summary>
    readonly record struct NextPair(int heh0, int heh1);
}
