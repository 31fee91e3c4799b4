using HalfedgeDS;
using HalfedgeDS.Test;
using Trelm.MapGen;

namespace Trelm.Sample.Tour;

/// <summary>
/// Shows what the map tools can do with meshes: a cube that becomes rounder with each step, a curve through points, and a band along a
/// border.
/// </summary>
sealed class MeshStage : Component
{
    const int BorderCorners = 460, CurvePoints = 12;

    /// <summary>Material of the cubes.</summary>
    public Material? clay;

    /// <summary>How many times the last cube is refined.</summary>
    public int steps = 3;

    public float distance = 3.4f;

    /// <summary>The points that the curve goes through.</summary>
    public List<Vector3> path = [];

    /// <summary>Position of the band's middle. The next field is its scale.</summary>
    public Vector3 bandPlace;

    public float bandScale = 0.03f;

    Material? lines;
    Mesh? band;
    Vector3[] curve = [];

    /// <summary>Splits every triangle into four and smooths the surface.</summary>
    internal static void Refine(PolyMesh mesh)
    {
        int vertices = mesh.vertexCount, edges = mesh.edgeCount, faces = mesh.faceCount;
        Vector3[] points = [.. Enumerable.Range(0, vertices).Select(vh => mesh.Smooth(vh, out var point) ? point : mesh.GetPoint(vh)), .. Enumerable.Range(0, edges).Select(eh => mesh.ComputeMidPoint(2 * eh))];
        for (var eh = 0; eh < edges; eh++) mesh.SplitEdge(eh);
        for (var vh = 0; vh < points.Length; vh++) mesh.SetPoint(vh, points[vh]);
        for (var fh = 0; fh < faces; fh++)
            foreach (var corner in mesh.GetFaceHalfedges(fh).Where(heh => mesh.GetStartVertexH(heh) < vertices)) mesh.CornerCutting(corner);
    }

    protected override void OnStarted()
    {
        PolyMesh cube = new();
        HalfedgeTest.CreateCube(cube, 0.8f);
        for (var step = 0; step <= steps; step++)
        {
            if (step > 0) Refine(cube);
            var body = new GameObject($"Step {step}").Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.SharedMaterial) = (Flat(cube), clay));
            body.Transform.SetPlace(Transform.Position + new Vector3((step - steps / 2f) * distance, 0f, 0f), Rotation.Euler(20f, 30f, 0f));
        }
        curve = ParabolaUtil.PointList(path, CurvePoints);
        band = BorderRangeHelper.MeshWithBorder([.. Enumerable.Range(0, BorderCorners).Select(Border)], -12f);
        lines = new(Shader.Find("Unlit/Transparent Colored"));
    }

    protected override void OnEnabled() => Camera.AfterRender += Draw;
    protected override void OnDisabled() => Camera.AfterRender -= Draw;

    /// <summary>Returns one corner of an uneven ring, which stands for a border on the map.</summary>
    static Vector2 Border(int corner)
    {
        var angle = corner * MathF.Tau / BorderCorners;
        return new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * (100f + 14f * MathF.Sin(5f * angle) + 6f * MathF.Sin(11f * angle));
    }

    static Mesh Flat(PolyMesh from)
    {
        Vector3[] corners = [.. Enumerable.Range(0, from.faceCount).SelectMany(fh => from.GetFaceVertices(fh).Select(from.GetPoint))];
        Mesh mesh = new();
        mesh.Positions.Set(corners);
        mesh.SetTriangles([.. Enumerable.Range(0, corners.Length)]);
        mesh.RecalculateNormals();
        return mesh;
    }

    void Draw(Camera seen)
    {
        if (band is null) return;
        Immediate.Open(seen, lines!);
        Immediate.Begin(Immediate.Shape.Lines);
        Immediate.Color = new(0.89f, 0.66f, 0.23f);
        for (var i = 1; i < curve.Length; i++) DrawHelper.DrawLine(curve[i - 1], curve[i]);
        Immediate.Color = new(0.93f, 0.91f, 0.85f, 0.6f);
        var triangles = band.GetIndices();
        for (var i = 0; i < triangles.Length; i += 3) DrawHelper.DrawTriangleWireframe(At(triangles[i]), At(triangles[i + 1]), At(triangles[i + 2]));
        Immediate.End();
        Immediate.Begin(Immediate.Shape.Quads);
        Immediate.Color = Color.White;
        foreach (var point in path) DrawHelper.DrawPoint(new(point.X, point.Y), 0.07f);
        Immediate.End();
        Immediate.Close();

        Vector3 At(int corner)
        {
            var place = band.Positions.Span[corner];
            return bandPlace + new Vector3(place.X, place.Z, 0f) * bandScale;
        }
    }
}
