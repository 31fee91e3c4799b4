using HalfedgeDS;
using Trelm.MapGen;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures map tools that a designer waits for. Limits: 0.5 s for a mesh of a million triangles, 20 ms for a band along a border with 460
/// corners, and 50 ms until 5,000 circles have pushed each other apart.
/// </summary>
public class MapTools
{
    /// <summary>Number of vertices along each side of the square mesh.</summary>
    const int Side = 708;
    const int Corners = 460, Circles = 5000;

    /// <summary>A closed border in the form of a star with 14 rounded points.</summary>
    readonly Vector2[] border =
    [
        .. Enumerable.Range(0, Corners).Select(static i => i * MathF.Tau / Corners)
            .Select(static angle => new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * (400f + 50f * MathF.Sin(14f * angle))),
    ];

    /// <summary>Makes a square mesh with two triangles between each four neighbouring vertices.</summary>
    [Benchmark]
    public int MillionTriangles()
    {
        using PolyMesh mesh = new();
        mesh.Reserve(Side * Side, 3 * Side * Side, 2 * Side * Side);
        for (var i = 0; i < Side * Side; i++) mesh.AddVertex(new Vector3(i % Side, 0f, i / Side));
        for (var y = 0; y + 1 < Side; y++)
            for (var x = 0; x + 1 < Side; x++)
            {
                var corner = y * Side + x;
                mesh.AddFace(corner, corner + Side, corner + 1);
                mesh.AddFace(corner + 1, corner + Side, corner + Side + 1);
            }
        return mesh.faceCount;
    }

    /// <summary>Makes the mesh of a band between the border and a copy of it that lies 10 units inside.</summary>
    [Benchmark]
    public int Band()
    {
        Polygon polygon = new();
        polygon.AddPolyContour(border, isHole: false);
        BorderRangeHelper.PolygonOffset(border, -10f, out var inner);
        polygon.AddPolyContour(inner!, isHole: true);
        return polygon.MeshFromContour(useY: false, edgeFlag: 0f).VertexCount;
    }

    /// <summary>
    /// Places circles at random in a square that has eight square units for each of them, and lets them push each other apart.
    /// </summary>
    [Benchmark]
    public void PackCircles()
    {
        CirclePackingCells packing = new(CirclePackingCells.RandomMethod.Normal);
        packing.InitCell(Vector2.Zero, new(MathF.Sqrt(Circles * 8f)), 1f, tile: 3f);
        packing.GenerateRandom(new(0.1f, 0.5f), Circles, seed: 3);
        packing.Process();
    }
}
