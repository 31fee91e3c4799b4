using HalfedgeDS;
using HalfedgeDS.Test;
using Trelm.MapGen;

namespace Trelm.Sample.Tour;

/// <summary>
/// Shows what the map tools can do with meshes: a cube that becomes rounder with each step, a curve through points, and a band of triangles
/// along the inside of an uneven ring.
/// </summary>
sealed class MeshStage : Component
{
    /// <summary>
    /// Number of corners of the uneven ring that stands for a border on the map. With so many corners, its outline looks like a curve.
    /// </summary>
    const int BorderCorners = 460;

    /// <summary>Number of points that are computed for the curve.</summary>
    const int CurvePoints = 12;

    /// <summary>Material of the cubes.</summary>
    public Material? clay;

    /// <summary>
    /// How many times the last cube is refined by <see cref="Refine"/>. The first cube is not refined, and each further one is refined once
    /// more than the one before it.
    /// </summary>
    public int steps = 3;

    /// <summary>Distance between two neighbouring cubes.</summary>
    public float distance = 3.4f;

    /// <summary>The points that the curve goes through.</summary>
    public List<Vector3> path = [];

    /// <summary>Position of the middle of the uneven ring along which the band of triangles runs.</summary>
    public Vector3 bandPlace;

    /// <summary>Scale of the band of triangles. Without it, the band would be as large as a border on the map.</summary>
    public float bandScale = 0.03f;

    /// <summary>Material for drawing the curve, its points, and the edges of the triangles in the band.</summary>
    Material? lines;
    Mesh? band;

    /// <summary>The points of the drawn curve.</summary>
    Vector3[] curve = [];

    /// <summary>Splits every triangle into four and smooths the surface.</summary>
    internal static void Refine(PolyMesh mesh)
    {
        var vertexCount = mesh.vertexCount;
        var edgeCount = mesh.edgeCount;
        var faceCount = mesh.faceCount;

        // Compute all points before the mesh changes: the smoothed old vertices, then a new vertex in the middle of each edge.
        // An edge consists of two half-edges, which have the numbers 2 * edge and 2 * edge + 1.
        Vector3[] points =
        [
            .. Enumerable.Range(0, vertexCount).Select(vertex => mesh.Smooth(vertex, out var point) ? point : mesh.GetPoint(vertex)),
            .. Enumerable.Range(0, edgeCount).Select(edge => mesh.ComputeMidPoint(2 * edge)),
        ];
        for (var edge = 0; edge < edgeCount; edge++) mesh.SplitEdge(edge);
        for (var vertex = 0; vertex < points.Length; vertex++) mesh.SetPoint(vertex, points[vertex]);

        // Cut off the corners at the old vertices. What remains in the middle is the fourth triangle. GetFaceHalfedges() returns an array,
        // so cutting off a corner does not change the list of the other corners.
        for (var face = 0; face < faceCount; face++)
        {
            var corners = mesh.GetFaceHalfedges(face).Where(halfedge => mesh.GetStartVertexH(halfedge) < vertexCount);
            foreach (var corner in corners) mesh.CornerCutting(corner);
        }
    }

    /// <summary>Creates the cubes, the curve and the band.</summary>
    protected override void OnStarted()
    {
        PolyMesh cube = new();
        // The edges of the cube are 1.6 units long, because the second argument is half their length.
        HalfedgeTest.CreateCube(cube, 0.8f);
        for (var step = 0; step <= steps; step++)
        {
            if (step > 0) Refine(cube);
            var body = new GameObject($"Step {step}").Add<MeshRenderer>(renderer =>
            {
                renderer.Mesh = ToFlatShadedMesh(cube);
                renderer.SharedMaterial = clay;
            });
            Vector3 offset = new((step - steps / 2f) * distance, 0f, 0f);
            body.Transform.SetPlace(Transform.Position + offset, Rotation.Euler(20f, 30f, 0f));
        }
        curve = ParabolaUtil.PointList(path, CurvePoints);
        // A negative width stands for a band along the inside of the ring.
        band = BorderRangeHelper.MeshWithBorder([.. Enumerable.Range(0, BorderCorners).Select(Border)], borderWidth: -12f);
        lines = new(Shader.Find("Unlit/Transparent Colored"));
    }

    protected override void OnEnabled() => Camera.AfterRender += Draw;
    protected override void OnDisabled() => Camera.AfterRender -= Draw;

    /// <summary>Returns one corner of an uneven ring, which stands for a border on the map.</summary>
    static Vector2 Border(int corner)
    {
        var angle = corner * MathF.Tau / BorderCorners;
        var radius = 100f + 14f * MathF.Sin(5f * angle) + 6f * MathF.Sin(11f * angle);
        return new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * radius;
    }

    /// <summary>Makes a mesh in which no two triangles share a vertex, so that each of them is lit as a flat surface.</summary>
    static Mesh ToFlatShadedMesh(PolyMesh source)
    {
        Vector3[] corners =
        [
            .. Enumerable.Range(0, source.faceCount).SelectMany(face => source.GetFaceVertices(face).Select(source.GetPoint)),
        ];
        Mesh mesh = new();
        mesh.Positions.Set(corners);
        mesh.SetTriangles([.. Enumerable.Range(0, corners.Length)]);
        mesh.RecalculateNormals();
        return mesh;
    }

    /// <summary>Draws the curve, the points that it goes through, and the triangles of the band as lines.</summary>
    void Draw(Camera camera)
    {
        if (band is null) return;
        Immediate.Open(camera, lines!);
        Immediate.Begin(Immediate.Shape.Lines);
        Immediate.Color = new(0.89f, 0.66f, 0.23f);
        for (var i = 1; i < curve.Length; i++) DrawHelper.DrawLine(curve[i - 1], curve[i]);
        Immediate.Color = new(0.93f, 0.91f, 0.85f, 0.6f);
        var triangles = band.GetIndices();
        for (var i = 0; i < triangles.Length; i += 3)
            DrawHelper.DrawTriangleWireframe(BandPoint(triangles[i]), BandPoint(triangles[i + 1]), BandPoint(triangles[i + 2]));
        Immediate.End();
        Immediate.Begin(Immediate.Shape.Quads);
        Immediate.Color = Color.White;
        foreach (var point in path) DrawHelper.DrawPoint(new(point.X, point.Y), 0.07f);
        Immediate.End();
        Immediate.Close();

        // The band lies flat on the ground, so turn it upright to face the camera.
        Vector3 BandPoint(int vertex)
        {
            var position = band.Positions.Span[vertex];
            return bandPlace + new Vector3(position.X, position.Z, 0f) * bandScale;
        }
    }
}
