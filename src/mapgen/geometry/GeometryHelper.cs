using Trelm.Foundation;

namespace Trelm.MapGen;

/// <summary>Makes meshes of polygons, and regions of points.</summary>
public static class GeometryHelper
{
    /// <summary>No triangle has a sharper corner, but where the outline itself has one.</summary>
    const double LeastAngle = 15.0;

    public static void AddPolyContour(this Polygon polygon, IReadOnlyList<Vector2> points, bool isHole) => polygon.Contours.Add((points, isHole));

    /// <summary>Fills a polygon with triangles, on the ground or upright.</summary>
    /// <param name="edgeFlag">The height of all corners on an outline, by which a material knows them.</param>
    public static Mesh MeshFromContour(this Polygon polygon, bool useY, float edgeFlag)
    {
        var triangulation = new Triangulation(polygon, LeastAngle);
        var corners = triangulation.Points.Select(point => Place(point, 0f)).ToArray();
        foreach (var (a, b) in triangulation.Rim)
            foreach (var end in (ReadOnlySpan<int>)[a, b]) corners[end] = Place(triangulation.Points[end], edgeFlag);
        Mesh mesh = new();
        mesh.Positions.Set(corners);
        mesh.SetTriangles([.. triangulation.Triangles.SelectMany(static face => new[] { face.C, face.B, face.A })]);
        return mesh;

        Vector3 Place(Vector2 point, float height) => useY ? new(point, height) : new(point.X, height, point.Y);
    }

    /// <summary>The regions of a rectangle that lie nearest to each point.</summary>
    public static VoronoiHelper CreateVoronoi(List<Vector2> points, Vector2 min, Vector2 max)
    {
        VoronoiHelper voronoi = new();
        voronoi.GenerateVoronoi(points, min, max, -1f);
        return voronoi;
    }
}
