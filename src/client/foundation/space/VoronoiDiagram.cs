namespace Trelm.Foundation;

/// <summary>The lines between points of the plane that lie nearest to each, and the Delaunay triangles of those points.</summary>
/// <remarks>Built point by point, each against all triangles: meant for hundreds of sites.</remarks>
public sealed class VoronoiDiagram
{
    /// <summary>The point outside every edge of the hull; the triangles that have it as their last corner stand for the outside.</summary>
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

    /// <summary>How far an edge reaches.</summary>
    public enum EdgeKind { Line, Ray, Segment }

    public IReadOnlyList<Vector2> Sites => sites;
    public IReadOnlyList<Vector2> Vertices => vertices;
    public IReadOnlyList<Edge> Edges => edges;

    /// <summary>Three sites for each triangle, counter-clockwise.</summary>
    public IReadOnlyList<int> Triangles => triangles;

    /// <summary>The sites whose common edge with this one passes through a rectangle.</summary>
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

    /// <summary>Triangulates the sites; false where all lie in one row.</summary>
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

    /// <summary>Takes out every triangle whose circle holds the site and joins the rim of the hole to it.</summary>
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

    /// <summary>An edge that two removed triangles share is inside the hole.</summary>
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

    /// <summary>Each pair of triangles side by side gives an edge between the centres of their circles.</summary>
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

    /// <summary>Between sites in a row run parallel lines.</summary>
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

    /// <summary>Positive where the way from a over b to c turns left; in double precision, for points almost in a row.</summary>
    static double Turn(Vector2 a, Vector2 b, Vector2 c) =>
        ((double)b.X - a.X) * ((double)c.Y - a.Y) - ((double)b.Y - a.Y) * ((double)c.X - a.X);

    static Vector2 CircleCentre(Vector2 a, Vector2 b, Vector2 c)
    {
        double bx = (double)b.X - a.X, by = (double)b.Y - a.Y, cx = (double)c.X - a.X, cy = (double)c.Y - a.Y;
        double area = 2.0 * (bx * cy - by * cx), bb = bx * bx + by * by, cc = cx * cx + cy * cy;
        return new((float)(a.X + (cy * bb - by * cc) / area), (float)(a.Y + (bx * cc - cx * bb) / area));
    }

    /// <summary>A line between two sites: from its first vertex to its second, or without end along its direction.</summary>
    public readonly record struct Edge(EdgeKind Kind, int First, int Second, Vector2 Direction, int SiteA, int SiteB);

    readonly record struct Triangle(int A, int B, int C);
}
