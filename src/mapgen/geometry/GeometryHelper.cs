using Trelm.Foundation;

namespace Trelm.MapGen;

/// <summary>Creates meshes from polygons, and Voronoi regions from points.</summary>
public static class GeometryHelper
{
    /// <summary>
    /// The smallest angle in the corner of a triangle, in degrees. Only where the outline itself has a sharper corner can it be smaller.
    /// </summary>
    const double MinAngle = 15.0;

    /// <summary>Adds an outline or a hole to a polygon.</summary>
    public static void AddPolyContour(this Polygon polygon, IReadOnlyList<Vector2> points, bool isHole) =>
        polygon.Contours.Add((points, isHole));

    /// <summary>
    /// Creates a mesh that fills a polygon with triangles. It stands upright when <paramref name="useY"/> is true, and otherwise lies on
    /// the ground.
    /// </summary>
    /// <param name="edgeFlag">
    /// The third coordinate of all vertices on an outline: y if the mesh lies on the ground, z if it stands upright. Vertices inside have 0
    /// there, so a shader can tell them apart.
    /// </param>
    public static Mesh MeshFromContour(this Polygon polygon, bool useY, float edgeFlag)
    {
        var triangulation = new Triangulation(polygon, MinAngle);
        var vertices = triangulation.Points.Select(point => Place(point, 0f)).ToArray();
        foreach (var (a, b) in triangulation.Rim)
        {
            vertices[a] = Place(triangulation.Points[a], edgeFlag);
            vertices[b] = Place(triangulation.Points[b], edgeFlag);
        }

        // The triangulation lists the corners of a triangle counter-clockwise, but meshes need them clockwise.
        Mesh mesh = new();
        mesh.Positions.Set(vertices);
        mesh.SetTriangles([.. triangulation.Triangles.SelectMany(static face => new[] { face.C, face.B, face.A })]);
        return mesh;

        Vector3 Place(Vector2 point, float height) => useY ? new(point, height) : new(point.X, height, point.Y);
    }

    /// <summary>
    /// Divides a rectangle into Voronoi regions. Each of them is the area that is nearer to one of the points than to all others.
    /// </summary>
    public static VoronoiHelper CreateVoronoi(List<Vector2> points, Vector2 min, Vector2 max)
    {
        VoronoiHelper voronoi = new();
        // The negative radius means that the rectangle is divided, and not a circle.
        voronoi.GenerateVoronoi(points, min, max, circleBoundingRadius: -1f);
        return voronoi;
    }
}
