using Trelm.MapGen;

namespace Trelm.Tests;

/// <summary>Tests meshes from polygons, distances from lines, smooth curves, and the navigation grid.</summary>
public sealed class GeometryTests : RunTest
{
    /// <summary>Returns the corners of a square around the origin.</summary>
    /// <param name="half">Half the side length.</param>
    static Vector2[] Square(float half) => [new(-half, -half), new(half, -half), new(half, half), new(-half, half)];

    /// <summary>Returns the corners of each triangle.</summary>
    static IEnumerable<(Vector3 A, Vector3 B, Vector3 C)> Faces(Mesh mesh)
    {
        var corners = mesh.GetIndices().ToArray().Select(index => mesh.Positions.Span[index]);
        return corners.Chunk(3).Select(static face => (face[0], face[1], face[2]));
    }

    /// <summary>Returns the area of a mesh that lies on the ground. Triangles that face down count as negative.</summary>
    static float Area(Mesh mesh) => Faces(mesh).Sum(static face => Vector3.Cross(face.B - face.A, face.C - face.A).Y / 2f);

    /// <summary>Returns the smallest angle of all triangles, in degrees.</summary>
    static float SharpestAngle(Mesh mesh) => Faces(mesh).Min(static face =>
    {
        var angleA = Maths.Angle(face.B - face.A, face.C - face.A);
        var angleB = Maths.Angle(face.A - face.B, face.C - face.B);
        var angleC = Maths.Angle(face.A - face.C, face.B - face.C);
        return MathF.Min(angleA, MathF.Min(angleB, angleC));
    });

    [Fact]
    public void Triangles_fill_a_polygon_with_a_hole_and_are_not_too_thin()
    {
        Polygon polygon = new();
        polygon.AddPolyContour(Square(5f), isHole: false);
        polygon.AddPolyContour(Square(2f), isHole: true);
        var flat = polygon.MeshFromContour(useY: false, edgeFlag: 0f);
        Assert.Equal(84f, Area(flat), 0.01f);
        Assert.True(SharpestAngle(flat) >= 15f);
        // Only vertices on one of the two outlines have the height of the edge flag.
        foreach (var vertex in polygon.MeshFromContour(useY: false, edgeFlag: 3f).Positions.Span)
        {
            var distance = MathF.Max(MathF.Abs(vertex.X), MathF.Abs(vertex.Z));
            var isOnOutline = distance is 5f or 2f;
            Assert.Equal(isOnOutline ? 3f : 0f, vertex.Y);
        }
    }

    [Theory]
    [InlineData(203f, 11, 7, 11, 15, 6, 8, 20, 3, 93, 10)]      // New points lie exactly on edges.
    [InlineData(290f, 88, 3, 5, 4, 100, 3, 98, 9, 3, 4)]        // Two sides form an angle of less than a tenth of a degree.
    [InlineData(50f, 0, 0, 10, 10, 10, 0, 0, 10)]               // Two sides cross.
    public void Triangulation_ends_and_fills_difficult_outlines(float area, params int[] outline)
    {
        Polygon polygon = new();
        polygon.AddPolyContour([.. outline.Chunk(2).Select(static corner => new Vector2(corner[0], corner[1]))], isHole: false);
        Assert.Equal(area, MathF.Abs(Area(polygon.MeshFromContour(useY: false, edgeFlag: 0f))), 0.1f);
    }

    [Fact]
    public void Band_along_a_wavy_outline_fills_the_area_between_the_two_outlines()
    {
        Vector2[] border = Ring(400f), inside = Ring(390f);
        var band = BorderRangeHelper.MeshWithBorder(border, -10f);
        Assert.True(BorderRangeHelper.PolygonOffset(border, -10f, out var inner));
        Assert.Equal(PolygonArea(border) - PolygonArea(inner!), Area(band), 1f);
        Polygon drawn = new();
        drawn.AddPolyContour(border, isHole: false);
        drawn.AddPolyContour(inside, isHole: true);
        Assert.True(SharpestAngle(drawn.MeshFromContour(useY: false, edgeFlag: 0f)) > 14.9f);
        Assert.False(BorderRangeHelper.PolygonOffset(Square(3f), -5f, out _));
        // A square with a side of 100 grows by 10 on each side. Its corners become quarter circles, and its hole shrinks from 40 to 20.
        const float expectedArea = 120f * 120f - (4f - MathF.PI) * 100f - 20f * 20f;
        foreach (var addBorder in (bool[])[false, true])
        {
            var grown = BorderRangeHelper.MeshFromBorder(Square(50f), [Square(20f)], 10f, addBorder);
            Assert.Equal(expectedArea, Area(grown), 15f);
        }

        // Returns a circle with 14 waves along it.
        static Vector2[] Ring(float radius)
        {
            var angles = Enumerable.Range(0, 460).Select(static i => i * MathF.Tau / 460f);
            return [.. angles.Select(angle => new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * (radius + 50f * MathF.Sin(14f * angle)))];
        }

        // Returns the area of a polygon, by the shoelace formula.
        static float PolygonArea(IReadOnlyList<Vector2> corners)
        {
            var sum = 0f;
            for (var i = 0; i < corners.Count; i++)
            {
                var next = corners[(i + 1) % corners.Count];
                sum += corners[i].X * next.Y - corners[i].Y * next.X;
            }
            return MathF.Abs(sum / 2f);
        }
    }

    [Fact]
    public void Nearest_point_on_a_line_its_distance_and_a_smooth_curve_are_computed()
    {
        Assert.Equal(new(1f, 0f, 0f), PointToLine.PointForPointToABLine(default, new(1f, 0f, -1f), new(1f, 0f, 1f)));
        Assert.Equal(new(2f, 0f, 1f), PointToLine.PointForPointToABLine(default, new(2f, 0f, 1f), new(4f, 0f, 3f)));
        Assert.Equal(5f, PointToLine.DisPointToLine(new(0f, 5f, 0f), new(-1f, 0f, 0f), new(1f, 0f, 0f)));
        Assert.Equal(0f, PointToLine.DisPointToLine(new(0.3f, 0.3f, 0.3f), default, new(0.7f, 0.7f, 0.7f)), 0.001f);
        Vector3[] path = [default, new(1f, 2f, 0f), new(3f, 0f, 0f)];
        var curve = ParabolaUtil.PointList(path, 4);
        Assert.Equal((13, path[0], path[2]), (curve.Length, curve[0], curve[^1]));
        // A closed curve is also smooth where its end meets its beginning.
        var ring = ParabolaUtil.PointList([.. path, path[0]], 100);
        Assert.InRange(Maths.Angle(ring[1] - ring[0], ring[^1] - ring[^2]), 0f, 5f);
    }

    [Fact]
    public void Navigation_grid_is_the_same_after_writing_and_reading()
    {
        NaviGrid grid = new(new(10, 20), new(4, 3)) { naviNeighbours = [], naviPaths = [] };
        foreach (var cell in (Int2[])[new(10, 20), new(12, 20), new(99, 99)]) grid.AddNaviPoint(cell);
        grid.naviPoints![1] = grid.naviPoints[1] with { permanent = true };
        grid.MoveNaviPoint(1, new(13, 21));
        grid.naviNeighbours[0].Add(1);
        grid.naviPaths.Add(NaviGrid.ComposeNaviPathKey(2, 0), new() { pathLength = 4.5f, pathNodes = [0, 1, 2] });
        var length = grid.Serialize(out var data);

        NaviGrid read = new() { naviPoints = [new()] };
        read.Deserialize(data[..length]);
        Assert.Equal([0, 7, -1], read.naviPoints!.Select(static point => point.index < 0 ? -1 : point.index));
        Assert.Equal([false, true, false], read.naviPoints!.Select(static point => point.permanent));
        Assert.Equal((new Int2(13, 21), -1), (read.GetWorldCoord(7), read.GetLocalIndex(new(4, 0))));
        Assert.Equal([2, 1, 0], read.GetNaviPath(2, 0)!.pathNodes);
        Assert.Equal([0, 1, 2], read.GetNaviPath(0, 2)!.pathNodes);

        // Removing a point also removes its list of neighbours.
        read.RemoveNaviPoint(0);
        Assert.Equal((2, 2, 0), (read.naviPoints!.Count, read.naviNeighbours!.Count, read.naviNeighbours[0].Count));

        // Empty data gives an empty grid, and a negative length is reported.
        read.Deserialize(new byte[32]);
        Assert.Null(read.naviPoints);
        BitConverter.TryWriteBytes(data.AsSpan(20), -1);
        Assert.Throws<InvalidDataException>(() => read.Deserialize(data[..length]));
    }
}
