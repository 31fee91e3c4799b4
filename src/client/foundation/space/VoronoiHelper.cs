namespace Trelm.Foundation;

/// <summary>
/// Divides a rectangle or a circle into regions, one for each site. A region contains the points that are nearest to its site.
/// </summary>
public sealed class VoronoiHelper
{
    const int CirclePoints = 128;

    public VoronoiDiagram? voronoiDiagram { get; private set; }

    /// <summary>Outline of the rectangle or circle. Its first point is repeated as its last.</summary>
    public List<Vector2> polyBounding { get; private set; } = [];

    /// <summary>Corners of the region of each site.</summary>
    public List<List<Vector2>> regions { get; private set; } = [];

    /// <summary>Mesh of the region of each site.</summary>
    public List<Mesh> regionMeshs { get; private set; } = [];

    public Vector2 boundMin { get; private set; }
    public Vector2 boundMax { get; private set; }

    /// <summary>Divides the rectangle or the circle into one region for each input point.</summary>
    /// <param name="circleBoundingRadius">
    /// Radius of a circle around the origin, which is divided instead of the rectangle. With a negative radius, the rectangle is divided.
    /// </param>
    public void GenerateVoronoi(List<Vector2> inputs, Vector2 min, Vector2 max, float circleBoundingRadius)
    {
        boundMin = min;
        boundMax = max;
        polyBounding = circleBoundingRadius < 0f
            ? [min, new(max.X, min.Y), max, new(min.X, max.Y)]
            : Circle(circleBoundingRadius);
        polyBounding.Add(polyBounding[0]);

        voronoiDiagram = new(inputs);
        regions = new(inputs.Count);
        regionMeshs = new(inputs.Count);
        for (var site = 0; site < inputs.Count; site++)
        {
            regions.Add(Region(inputs, site));
            regionMeshs.Add(MeshFromSite(site));
        }
    }

    /// <summary>Creates the mesh of a region. Its triangles meet at the site.</summary>
    public Mesh MeshFromSite(int index)
    {
        var corners = regions[index];
        Mesh mesh = new();
        mesh.Positions.Set([new(voronoiDiagram!.Sites[index], 0f), .. corners.Select(corner => new Vector3(corner, 0f))]);
        // Each triangle consists of the site (vertex 0), a corner of the region, and the next corner.
        mesh.SetTriangles([.. Enumerable.Range(1, corners.Count).SelectMany(i => new[] { 0, i, i % corners.Count + 1 })]);
        return mesh;
    }

    /// <summary>Returns points on a circle around the origin.</summary>
    static List<Vector2> Circle(float radius)
    {
        // Leave room for another point, because the caller repeats the first point at the end.
        List<Vector2> points = new(CirclePoints + 1);
        for (var i = 0; i < CirclePoints; i++)
        {
            var (sin, cos) = MathF.SinCos(i * (MathF.Tau / CirclePoints));
            points.Add(new Vector2(cos, sin) * radius);
        }
        return points;
    }

    /// <summary>Returns the part of the outline's area that is nearer to this site than to any other.</summary>
    List<Vector2> Region(List<Vector2> sites, int site)
    {
        var position = sites[site];
        // Begin with the whole area. Leave out the last point of its outline, which repeats the first one.
        var region = polyBounding[..^1];
        // Cut away everything that is nearer to another site. The border to that site is halfway between the two.
        foreach (var other in sites)
        {
            if (other == position) continue;
            var middle = (position + other) / 2f;
            region = Cut(region, middle, other - position);
        }
        return region;
    }

    /// <summary>Returns the part of a convex polygon that is behind a line. The normal points to the front.</summary>
    static List<Vector2> Cut(List<Vector2> polygon, Vector2 onLine, Vector2 normal)
    {
        List<Vector2> part = new(polygon.Count + 1);
        for (var i = 0; i < polygon.Count; i++)
        {
            var start = polygon[i];
            var end = polygon[(i + 1) % polygon.Count];
            // Distances in front of the line; points behind it have negative ones.
            var startDistance = Vector2.Dot(start - onLine, normal);
            var endDistance = Vector2.Dot(end - onLine, normal);
            if (startDistance <= 0f) part.Add(start);

            // If the edge crosses the line, the part has a new corner there.
            var crossesLine = (startDistance < 0f && endDistance > 0f) || (startDistance > 0f && endDistance < 0f);
            if (crossesLine) part.Add(start + (end - start) * (startDistance / (startDistance - endDistance)));
        }
        return part;
    }
}
