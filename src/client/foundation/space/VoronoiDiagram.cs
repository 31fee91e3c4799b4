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
    readonly HashSet<(int From, int To)> rim = [];

    public VoronoiDiagram(IEnumerable<Vector2> sites)
    {
        this.sites = [.. sites];
        if (Start()) Connect();
        else ConnectRow();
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
            if (edge.SiteA != site && edge.SiteB != site) continue;
            Ray ray = new(new(vertices[edge.First], 0f), new(edge.Direction, 0f));
            var length = edge.Kind == EdgeKind.Segment ? Vector2.Distance(vertices[edge.First], vertices[edge.Second]) : float.PositiveInfinity;
            if (box.Intersects(ray, out var distance) && distance <= length || edge.Kind == EdgeKind.Line && box.Intersects(ray with { Direction = -ray.Direction }, out _))
                yield return edge.SiteA == site ? edge.SiteB : edge.SiteA;
        }
    }

    /// <summary>Divides the area between the sites into triangles. Returns false if all sites are on one line.</summary>
    bool Start()
    {
        var second = Array.FindIndex(sites, site => site != sites[0]);
        var third = second < 0 ? -1 : Array.FindIndex(sites, site => Turn(sites[0], sites[second], site) != 0.0);
        if (third < 0) return false;

        var (b, c) = Turn(sites[0], sites[second], sites[third]) > 0.0 ? (second, third) : (third, second);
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
            if (!Holds(face, sites[site])) continue;
            AddToRim(face.A, face.B);
            AddToRim(face.B, face.C);
            AddToRim(face.C, face.A);
            faces[i] = faces[^1];
            faces.RemoveAt(faces.Count - 1);
        }
        foreach (var (from, to) in rim)
            faces.Add(from == Infinity ? new(to, site, from) : to == Infinity ? new(site, from, to) : new(from, to, site));
    }

    /// <summary>
    /// Adds an edge to those around the hole. If two removed triangles share an edge, it is inside the hole and does not count.
    /// </summary>
    void AddToRim(int from, int to)
    {
        if (!rim.Remove((to, from))) rim.Add((from, to));
    }

    bool Holds(Triangle face, Vector2 point)
    {
        Vector2 a = sites[face.A], b = sites[face.B];
        if (face.C == Infinity)
        {
            var side = Turn(a, b, point);
            return side > 0.0 || side == 0.0 && Vector2.Dot(a - point, b - point) < 0f;
        }

        var c = sites[face.C];
        double ax = (double)a.X - point.X, ay = (double)a.Y - point.Y, bx = (double)b.X - point.X, by = (double)b.Y - point.Y;
        double cx = (double)c.X - point.X, cy = (double)c.Y - point.Y;
        return (ax * ax + ay * ay) * (bx * cy - by * cx) - (bx * bx + by * by) * (ax * cy - ay * cx) + (cx * cx + cy * cy) * (ax * by - ay * bx) > 0.0;
    }

    /// <summary>
    /// Creates the edges between the cells. Each of them connects the centres of the circumcircles of two triangles that share an edge.
    /// Outer triangles also have edges without end.
    /// </summary>
    void Connect()
    {
        faces.RemoveAll(face => face.C == Infinity);
        Dictionary<(int From, int To), int> owners = [];
        for (var i = 0; i < faces.Count; i++)
        {
            var (a, b, c) = faces[i];
            owners[(a, b)] = owners[(b, c)] = owners[(c, a)] = i;
            triangles.AddRange(a, b, c);
            vertices.Add(CircleCentre(sites[a], sites[b], sites[c]));
        }
        foreach (var ((from, to), face) in owners)
        {
            if (!owners.TryGetValue((to, from), out var other))
                edges.Add(new(EdgeKind.Ray, face, face, -MathUtils.Perpendicular(sites[to] - sites[from]).Normalised(), from, to));
            else if (from < to)
                edges.Add(new(EdgeKind.Segment, face, other, (vertices[other] - vertices[face]).Normalised(), from, to));
        }
    }

    /// <summary>
    /// Creates the edges between the cells if all sites are on one line. They are parallel lines, halfway between two sites.
    /// </summary>
    void ConnectRow()
    {
        var row = Enumerable.Range(0, sites.Length).OrderBy(i => sites[i].X).ThenBy(i => sites[i].Y).ToArray();
        for (var i = 1; i < row.Length; i++)
        {
            Vector2 a = sites[row[i - 1]], b = sites[row[i]];
            if (a == b) continue;
            vertices.Add((a + b) / 2f);
            edges.Add(new(EdgeKind.Line, vertices.Count - 1, vertices.Count - 1, MathUtils.Perpendicular(b - a).Normalised(), row[i - 1], row[i]));
        }
    }

    /// <summary>
    /// Returns a positive number if the path from a over b to c turns left. Double precision is needed for points that are almost on one
    /// line.
    /// </summary>
    static double Turn(Vector2 a, Vector2 b, Vector2 c) =>
        ((double)b.X - a.X) * ((double)c.Y - a.Y) - ((double)b.Y - a.Y) * ((double)c.X - a.X);

    static Vector2 CircleCentre(Vector2 a, Vector2 b, Vector2 c)
    {
        double bx = (double)b.X - a.X, by = (double)b.Y - a.Y, cx = (double)c.X - a.X, cy = (double)c.Y - a.Y;
        double area = 2.0 * (bx * cy - by * cx), bb = bx * bx + by * by, cc = cx * cx + cy * cy;
        return new((float)(a.X + (cy * bb - by * cc) / area), (float)(a.Y + (bx * cc - cx * bb) / area));
    }

    /// <summary>
    /// An edge between the cells of two sites. A segment connects two vertices; a ray or a line starts at the first one and follows the
    /// direction without end.
    /// </summary>
    public readonly record struct Edge(EdgeKind Kind, int First, int Second, Vector2 Direction, int SiteA, int SiteB);

    readonly record struct Triangle(int A, int B, int C);
}
