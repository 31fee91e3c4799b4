namespace Trelm.Foundation;

/// <summary>
/// Divides the plane into one cell for each site, which contains the points that are nearest to this site. Also provides the Delaunay
/// triangles between the sites.
/// </summary>
/// <remarks>Each new site is compared with all triangles, so use this class for hundreds of sites, not for thousands.</remarks>
public sealed class VoronoiDiagram
{
    /// <summary>
    /// Index of an imaginary site infinitely far away. A triangle with this site as its last corner stands for the area outside of an outer
    /// edge.
    /// </summary>
    const int Infinity = -1;

    readonly Vector2[] sites;
    readonly List<Vector2> vertices = [];
    readonly List<Edge> edges = [];
    readonly List<int> triangles = [];
    readonly List<Triangle> faces = [];

    /// <summary>Edges around the hole that <see cref="Insert"/> makes, as pairs of sites.</summary>
    readonly HashSet<(int From, int To)> rim = [];

    public VoronoiDiagram(IEnumerable<Vector2> sites)
    {
        this.sites = [.. sites];
        if (Triangulate()) CreateEdges();
        else CreateParallelEdges();
    }

    /// <summary>Tells whether an edge is endless in both directions, in one, or in none.</summary>
    public enum EdgeKind { Line, Ray, Segment }

    public IReadOnlyList<Vector2> Sites => sites;
    public IReadOnlyList<Vector2> Vertices => vertices;
    public IReadOnlyList<Edge> Edges => edges;

    /// <summary>Indices of the sites at the corners of the triangles. Each triangle has three, in counter-clockwise order.</summary>
    public IReadOnlyList<int> Triangles => triangles;

    /// <summary>Returns the sites whose cells touch the cell of this site inside a rectangle.</summary>
    public IEnumerable<int> GetNeighbours(int site, Vector2 min, Vector2 max)
    {
        var box = Bounds.FromCorners(new(min, 0f), new(max, 0f));
        foreach (var edge in edges)
        {
            var isEdgeOfSite = edge.SiteA == site || edge.SiteB == site;
            if (isEdgeOfSite && PassesThrough(edge, box)) yield return edge.SiteA == site ? edge.SiteB : edge.SiteA;
        }
    }

    /// <summary>Returns true when an edge passes through a box.</summary>
    bool PassesThrough(in Edge edge, in Bounds box)
    {
        Ray ray = new(new(vertices[edge.First], 0f), new(edge.Direction, 0f));
        var length = edge.Kind == EdgeKind.Segment
            ? Vector2.Distance(vertices[edge.First], vertices[edge.Second])
            : float.PositiveInfinity;
        if (box.Intersects(ray, out var distance) && distance <= length) return true;

        // A line also continues in the opposite direction.
        return edge.Kind == EdgeKind.Line && box.Intersects(ray with { Direction = -ray.Direction }, out _);
    }

    /// <summary>Divides the area between the sites into triangles. Returns false if all sites are on one line.</summary>
    bool Triangulate()
    {
        var second = Array.FindIndex(sites, site => site != sites[0]);
        var third = second < 0 ? -1 : Array.FindIndex(sites, site => Turn(sites[0], sites[second], site) != 0.0);
        if (third < 0) return false;

        // Start with one triangle, whose corners are in counter-clockwise order. The three triangles with Infinity stand for the areas
        // outside of its edges.
        var isCounterClockwise = Turn(sites[0], sites[second], sites[third]) > 0.0;
        var (b, c) = isCounterClockwise ? (second, third) : (third, second);
        faces.AddRange(new(0, b, c), new(b, 0, Infinity), new(c, b, Infinity), new(0, c, Infinity));
        for (var i = 1; i < sites.Length; i++)
            if (i != second && i != third) Insert(i);
        return true;
    }

    /// <summary>
    /// Adds a site to the triangles. Those whose circumcircle contains the site are removed, and the edges around the hole are connected to
    /// the site.
    /// </summary>
    void Insert(int site)
    {
        rim.Clear();
        for (var i = faces.Count - 1; i >= 0; i--)
        {
            var face = faces[i];
            if (!CircleContains(face, sites[site])) continue;

            // Add all three edges of the removed triangle. If one of them was already added by another removed triangle, it lies inside the
            // hole, and AddToRim removes it again.
            AddToRim(face.A, face.B);
            AddToRim(face.B, face.C);
            AddToRim(face.C, face.A);
            faces[i] = faces[^1];
            faces.RemoveAt(faces.Count - 1);
        }
        foreach (var (from, to) in rim)
        {
            // The rim can lead to the imaginary site Infinity. Make it the last corner, where CircleContains expects it. The order of the
            // corners stays counter-clockwise.
            if (from == Infinity) faces.Add(new(to, site, from));
            else if (to == Infinity) faces.Add(new(site, from, to));
            else faces.Add(new(from, to, site));
        }
    }

    /// <summary>
    /// Adds an edge to those around the hole. If two removed triangles share an edge, it is inside the hole and does not count.
    /// </summary>
    void AddToRim(int from, int to)
    {
        if (!rim.Remove((to, from))) rim.Add((from, to));
    }

    /// <summary>Returns true when a point is inside the circle through the corners of a triangle.</summary>
    bool CircleContains(Triangle face, Vector2 point)
    {
        var a = sites[face.A];
        var b = sites[face.B];
        if (face.C == Infinity)
        {
            // The third corner is infinitely far away, on the left side of the edge from a to b. So the circle is infinitely large, and
            // contains everything on this side, and the edge itself.
            var side = Turn(a, b, point);
            if (side != 0.0) return side > 0.0;
            return Vector2.Dot(a - point, b - point) < 0f;
        }

        var c = sites[face.C];
        var ax = (double)a.X - point.X;
        var ay = (double)a.Y - point.Y;
        var bx = (double)b.X - point.X;
        var by = (double)b.Y - point.Y;
        var cx = (double)c.X - point.X;
        var cy = (double)c.Y - point.Y;
        // The determinant of these distances is positive for a point inside the circle.
        var determinant = (ax * ax + ay * ay) * (bx * cy - by * cx)
            - (bx * bx + by * by) * (ax * cy - ay * cx)
            + (cx * cx + cy * cy) * (ax * by - ay * bx);
        return determinant > 0.0;
    }

    /// <summary>
    /// Creates the edges between the cells. Each of them connects the centres of the circumcircles of two triangles that share an edge.
    /// Outer triangles also have edges without end.
    /// </summary>
    void CreateEdges()
    {
        // Remove the triangles that stand for the area outside of all sites. Their last corner is the imaginary one at infinity.
        faces.RemoveAll(face => face.C == Infinity);
        Dictionary<(int From, int To), int> facesByEdge = [];
        for (var i = 0; i < faces.Count; i++)
        {
            var (a, b, c) = faces[i];
            facesByEdge[(c, a)] = i;
            facesByEdge[(b, c)] = i;
            facesByEdge[(a, b)] = i;
            triangles.AddRange(a, b, c);
            // The Voronoi vertex of a triangle has the same index as the triangle.
            vertices.Add(CircleCentre(sites[a], sites[b], sites[c]));
        }
        foreach (var ((from, to), face) in facesByEdge)
        {
            var isOuterEdge = !facesByEdge.TryGetValue((to, from), out var neighbour);
            if (isOuterEdge)
            {
                // The corners of a triangle are in counter-clockwise order, so its outside is on the right of each edge.
                var outwards = -MathUtils.Perpendicular(sites[to] - sites[from]).Normalised();
                edges.Add(new(EdgeKind.Ray, face, face, outwards, from, to));
            }
            else if (from < to)
            {
                // Both triangles have this edge, in opposite directions. The condition takes it only once.
                var direction = (vertices[neighbour] - vertices[face]).Normalised();
                edges.Add(new(EdgeKind.Segment, face, neighbour, direction, from, to));
            }
        }
    }

    /// <summary>
    /// Creates the edges between the cells if all sites are on one line. They are parallel lines, halfway between two sites.
    /// </summary>
    void CreateParallelEdges()
    {
        var row = Enumerable.Range(0, sites.Length).OrderBy(i => sites[i].X).ThenBy(i => sites[i].Y).ToArray();
        for (var i = 1; i < row.Length; i++)
        {
            var a = sites[row[i - 1]];
            var b = sites[row[i]];
            if (a == b) continue;
            vertices.Add((a + b) / 2f);
            var vertex = vertices.Count - 1;
            var direction = MathUtils.Perpendicular(b - a).Normalised();
            // An endless line has no ends, so only one point on it is stored, as both vertices.
            edges.Add(new(EdgeKind.Line, vertex, vertex, direction, row[i - 1], row[i]));
        }
    }

    /// <summary>
    /// Returns a positive number if the path from a over b to c turns left. Double precision is needed for points that are almost on one
    /// line.
    /// </summary>
    static double Turn(Vector2 a, Vector2 b, Vector2 c) =>
        ((double)b.X - a.X) * ((double)c.Y - a.Y) - ((double)b.Y - a.Y) * ((double)c.X - a.X);

    /// <summary>Returns the centre of the circle through three points.</summary>
    static Vector2 CircleCentre(Vector2 a, Vector2 b, Vector2 c)
    {
        // The formula uses b and c relative to a, and their squared distances from a.
        var bx = (double)b.X - a.X;
        var by = (double)b.Y - a.Y;
        var cx = (double)c.X - a.X;
        var cy = (double)c.Y - a.Y;
        var bSquared = bx * bx + by * by;
        var cSquared = cx * cx + cy * cy;
        var divisor = 2.0 * (bx * cy - by * cx);
        var x = a.X + (cy * bSquared - by * cSquared) / divisor;
        var y = a.Y + (bx * cSquared - cx * bSquared) / divisor;
        return new((float)x, (float)y);
    }

    /// <summary>
    /// An edge between the cells of two sites. A segment connects two vertices; a ray or a line starts at the first one and follows the
    /// direction without end.
    /// </summary>
    public readonly record struct Edge(EdgeKind Kind, int First, int Second, Vector2 Direction, int SiteA, int SiteB);

    /// <summary>A triangle, given by the indices of its sites in counter-clockwise order.</summary>
    readonly record struct Triangle(int A, int B, int C);
}
