namespace HalfedgeDS;

/// <summary>
/// Stores the elements of a half-edge mesh and the links between them. An element is identified by its index, called a handle: <c>vh</c>
/// stands for a vertex, <c>eh</c> for an edge, <c>fh</c> for a face, and <c>h</c> or <c>heh</c> for a half-edge. Half-edge h belongs to
/// edge h / 2, and the opposite half-edge is h ^ 1.
/// </summary>
public abstract class ArrayKernel : BaseKernel
{
    readonly SectionList<Vertex> m_vertices = new();
    readonly SectionList<Edge> m_edges = new();
    readonly SectionList<Face> m_faces = new();

    public override int vertexCount => m_vertices.Count;
    public override int edgeCount => m_edges.Count;
    public override int faceCount => m_faces.Count;

    /// <summary>Removes all elements and their properties.</summary>
    public override void Clear()
    {
        base.Clear();
        m_vertices.Clear();
        m_edges.Clear();
        m_faces.Clear();
    }

    public override void Dispose()
    {
        m_vertices.Dispose();
        m_edges.Dispose();
        m_faces.Dispose();
        base.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>Allocates memory for a number of elements, to avoid allocations while they are added.</summary>
    public void ReserveVertex(int n)
    {
        if (n < m_vertices.Capacity) return;
        m_vertices.Capacity = n;
        ReserveVProps(m_vertices.Capacity);
    }

    /// <inheritdoc cref="ReserveVertex"/>
    public void ReserveEdge(int n)
    {
        if (n < m_edges.Capacity) return;
        m_edges.Capacity = n;
        ReserveEProps(m_edges.Capacity);
    }

    /// <inheritdoc cref="ReserveVertex"/>
    public void ReserveFace(int n)
    {
        if (n < m_faces.Capacity) return;
        m_faces.Capacity = n;
        ReserveFProps(m_faces.Capacity);
    }

    /// <inheritdoc cref="ReserveVertex"/>
    public void Reserve(int vertices, int edges, int faces)
    {
        ReserveVertex(vertices);
        ReserveEdge(edges);
        ReserveFace(faces);
    }

    /// <summary>Adds elements until the given number is reached. Elements are never removed.</summary>
    public void ResizeVertex(int n)
    {
        while (vertexCount < n) m_vertices.Add(new());
        ResizeVProps(vertexCount);
    }

    /// <inheritdoc cref="ResizeVertex"/>
    public void ResizeEdge(int n)
    {
        while (edgeCount < n) m_edges.Add(new());
        ResizeEProps(edgeCount);
    }

    /// <inheritdoc cref="ResizeVertex"/>
    public void ResizeFace(int n)
    {
        while (faceCount < n) m_faces.Add(new());
        ResizeFProps(faceCount);
    }

    /// <inheritdoc cref="ResizeVertex"/>
    public void Resize(int vertices, int edges, int faces)
    {
        ResizeVertex(vertices);
        ResizeEdge(edges);
        ResizeFace(faces);
    }

    public ref Vertex GetVertex(int vh) => ref m_vertices[vh];
    public ref Edge GetEdge(int eh) => ref m_edges[eh];
    public ref Face GetFace(int fh) => ref m_faces[fh];
    public ref Halfedge GetHalfedge(int h) => ref m_edges[h >> 1].halfedges[h & 1];

    /// <summary>Adds a vertex without edges, and returns its handle.</summary>
    public int NewVertex()
    {
        m_vertices.Add(new());
        ResizeVProps(vertexCount);
        return vertexCount - 1;
    }

    /// <summary>Adds an edge between two vertices, and returns its half-edge from the start to the end.</summary>
    public int NewEdge(int startVh, int endVh)
    {
        m_edges.Add(new());
        ResizeEProps(edgeCount);
        // The two half-edges of the new edge have the highest handles.
        var h = halfedgeCount - 2;
        GetHalfedge(h).vh = endVh;
        GetHalfedge(h + 1).vh = startVh;
        return h;
    }

    /// <summary>Adds a face without half-edges, and returns its handle.</summary>
    public int NewFace()
    {
        m_faces.Add(new());
        ResizeFProps(faceCount);
        return faceCount - 1;
    }

    /// <summary>Returns true if a vertex lies on the boundary of the mesh, or has no edges.</summary>
    public bool IsBoundaryVertex(int vh)
    {
        var h = GetVertex(vh).heh;
        return h < 0 || IsBoundaryHalfedge(h);
    }

    /// <summary>Returns true if a half-edge belongs to no face.</summary>
    public bool IsBoundaryHalfedge(int h) => GetHalfedge(h).fh < 0;
    public bool IsBoundaryEdge(int eh) => IsBoundaryHalfedge(2 * eh) || IsBoundaryHalfedge(2 * eh + 1);

    // The following methods return the handle of an element that is linked to the given one.

    public int GetStartVertexH(int h) => GetHalfedge(h ^ 1).vh;
    public int GetEndVertexH(int h) => GetHalfedge(h).vh;
    public int GetEdgeH(int h) => h >> 1;
    public int GetOppositeHalfedgeH(int h) => h ^ 1;
    public int GetNextHalfedgeH(int h) => GetHalfedge(h).next;
    public int GetPrevHalfedgeH(int h) => GetHalfedge(h).prev;
    public int GetFaceH(int h) => GetHalfedge(h).fh;
    public int GetOppositeFaceH(int h) => GetHalfedge(h ^ 1).fh;
    public int GetHalfedgeVertexH(int vh) => GetVertex(vh).heh;
    public int GetHalfedgeFaceH(int fh) => GetFace(fh).heh;

    /// <summary>Returns one of the two half-edges of an edge.</summary>
    /// <param name="i">0 or 1.</param>
    public int GetHalfedgeEdgeH(int eh, int i) => 2 * eh + i;

    /// <summary>Returns one of the two half-edges of the edge to which a half-edge belongs.</summary>
    /// <param name="i">0 or 1.</param>
    public int GetHalfedgeHalfedgeH(int h, int i) => (h & ~1) + i;

    public void SetVertexH(int h, int vh) => GetHalfedge(h).vh = vh;
    public void SetFaceH(int h, int fh) => GetHalfedge(h).fh = fh;

    /// <summary>Makes one half-edge follow another, and sets the links in both directions.</summary>
    public void SetNextHalfedgeH(int h, int n)
    {
        GetHalfedge(h).next = n;
        GetHalfedge(n).prev = h;
    }

    public void SetPrevHalfedgeH(int h, int p) => GetHalfedge(h).prev = p;
    public void SetHalfedgeFaceH(int fh, int h) => GetFace(fh).heh = h;
    public void SetHalfedgeVertexH(int vh, int h) => GetVertex(vh).heh = h;
}
