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
        polygon.AddPolyContour(Square(half: 5f), isHole: false);
        polygon.AddPolyContour(Square(half: 2f), isHole: true);
        var flat = polygon.MeshFromContour(useY: false, edgeFlag: 0f);
        Assert.Equal(10f * 10f - 4f * 4f, Area(flat), 0.01f);
        Assert.True(SharpestAngle(flat) >= 15f);

        // The edge flag marks the vertices on the outer outline and on that of the hole, so that shaders can tell them apart. It is stored
        // in their height, which is 0 for all other vertices.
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
    [InlineData(50f, 0, 0, 10, 10, 10, 0, 0, 10)]               // Two sides cross, which leaves two triangles with an area of 25 each.
    public void Triangulation_ends_and_fills_difficult_outlines(float area, params int[] outline)
    {
        // The outline contains x and y of each corner.
        Vector2[] corners = [.. outline.Chunk(2).Select(static corner => new Vector2(corner[0], corner[1]))];
        Polygon polygon = new();
        polygon.AddPolyContour(corners, isHole: false);
        Assert.Equal(area, MathF.Abs(Area(polygon.MeshFromContour(useY: false, edgeFlag: 0f))), 0.1f);
    }

    [Fact]
    public void Band_along_a_wavy_outline_fills_the_area_between_the_two_outlines()
    {
        // A negative width lets the band run along the inside of the outline.
        const float width = 10f;
        var border = Ring(400f);
        var band = BorderRangeHelper.MeshWithBorder(border, -width);
        Assert.True(BorderRangeHelper.PolygonOffset(border, -width, out var inner));
        Assert.Equal(PolygonArea(border) - PolygonArea(inner!), Area(band), 1f);

        // If both outlines of the band are given, no angle of its triangles is smaller than 15 degrees, apart from rounding.
        Polygon drawn = new();
        drawn.AddPolyContour(border, isHole: false);
        drawn.AddPolyContour(Ring(400f - width), isHole: true);
        Assert.True(SharpestAngle(drawn.MeshFromContour(useY: false, edgeFlag: 0f)) > 14.9f);

        // Nothing is left of a square when it shrinks by more than half its side.
        Assert.False(BorderRangeHelper.PolygonOffset(Square(half: 3f), -5f, out _));

        // A square with a side of 100 grows by 10 on each side. Its corners become quarter circles, and its hole shrinks from 40 to 20. The
        // quarter circles consist of a few straight lines, so their area is not exact. With addBorder, the mesh also has edges along the
        // original outlines, which does not change its area.
        const float missingInCorners = (4f - MathF.PI) * width * width;
        const float expectedArea = 120f * 120f - missingInCorners - 20f * 20f;
        foreach (var addBorder in (bool[])[false, true])
        {
            var grown = BorderRangeHelper.MeshFromBorder(Square(half: 50f), [Square(half: 20f)], width, addBorder);
            Assert.Equal(expectedArea, Area(grown), 15f);
        }

        // Returns a circle with 14 waves along it.
        static Vector2[] Ring(float radius)
        {
            var angles = Enumerable.Range(0, 460).Select(static i => i * MathF.Tau / 460f);
            return [.. angles.Select(angle => new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * (radius + 50f * MathF.Sin(14f * angle)))];
        }

        static float PolygonArea(IReadOnlyList<Vector2> corners)
        {
            // This is the shoelace formula.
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
        // The point of a segment that is nearest to the origin lies in the middle of the first segment, and is the start of the second one.
        Assert.Equal(new(1f, 0f, 0f), PointToLine.PointForPointToABLine(Vector3.Zero, a: new(1f, 0f, -1f), b: new(1f, 0f, 1f)));
        Assert.Equal(new(2f, 0f, 1f), PointToLine.PointForPointToABLine(Vector3.Zero, a: new(2f, 0f, 1f), b: new(4f, 0f, 3f)));

        // The first point is 5 above the line, and the second one lies on the line.
        Assert.Equal(5f, PointToLine.DisPointToLine(new(0f, 5f, 0f), new(-1f, 0f, 0f), new(1f, 0f, 0f)));
        Assert.Equal(0f, PointToLine.DisPointToLine(new(0.3f, 0.3f, 0.3f), Vector3.Zero, new(0.7f, 0.7f, 0.7f)), 0.001f);

        // The curve has four points for each point of the path, and one more at its end.
        Vector3[] path = [Vector3.Zero, new(1f, 2f, 0f), new(3f, 0f, 0f)];
        var curve = ParabolaUtil.PointList(path, pointsPerPoint: 4);
        Assert.Equal((3 * 4 + 1, path[0], path[2]), (curve.Length, curve[0], curve[^1]));

        // A closed curve is also smooth where its end meets its beginning.
        var ring = ParabolaUtil.PointList([.. path, path[0]], pointsPerPoint: 100);
        Assert.InRange(Maths.Angle(ring[1] - ring[0], ring[^1] - ring[^2]), 0f, 5f);
    }

    [Fact]
    public void Navigation_grid_is_the_same_after_writing_and_reading()
    {
        // The grid is 4 cells wide and 3 cells high. The first point lies in its lowest cell, and the last one outside.
        Int2 min = new(10, 20), size = new(4, 3);
        NaviGrid grid = new(min, size) { naviNeighbours = [], naviPaths = [] };
        foreach (var cell in (Int2[])[min, new(12, 20), new(99, 99)]) grid.AddNaviPoint(cell);
        grid.naviPoints![1] = grid.naviPoints[1] with { permanent = true };
        grid.MoveNaviPoint(1, min + new Int2(3, 1));
        grid.naviNeighbours[0].Add(1);

        // A path has the same key in both directions. Its nodes are stored in the order from point 0 to point 2.
        grid.naviPaths.Add(NaviGrid.ComposeNaviPathKey(2, 0), new() { pathLength = 4.5f, pathNodes = [0, 1, 2] });
        var length = grid.Serialize(out var data);

        // Reading replaces the point that was there before. Cells are counted row by row.
        const int movedCell = 3 + 1 * 4, outside = -1;
        NaviGrid read = new() { naviPoints = [new()] };
        read.Deserialize(data[..length]);
        Assert.Equal([0, movedCell, outside], read.naviPoints!.Select(static point => point.index < 0 ? outside : point.index));
        Assert.Equal([false, true, false], read.naviPoints!.Select(static point => point.permanent));
        // GetLocalIndex() expects a column and a row within the grid. The columns are 0 to 3, so column 4 lies outside.
        Assert.Equal((min + new Int2(3, 1), outside), (read.GetWorldCoord(movedCell), read.GetLocalIndex(new(4, 0))));

        // The same path is found in both directions, with its nodes in the matching order.
        Assert.Equal([2, 1, 0], read.GetNaviPath(2, 0)!.pathNodes);
        Assert.Equal([0, 1, 2], read.GetNaviPath(0, 2)!.pathNodes);

        // Each point has a list of neighbours, which is independent of the paths. Above, only point 0 got a neighbour. Removing this point
        // also removes its list, so two empty lists are left.
        read.RemoveNaviPoint(0);
        Assert.Equal((2, 2, 0), (read.naviPoints!.Count, read.naviNeighbours!.Count, read.naviNeighbours[0].Count));

        // Data that consists of zeros gives an empty grid.
        read.Deserialize(new byte[32]);
        Assert.Null(read.naviPoints);

        // A negative number of points is reported. Before this number, the data has its version, and two coordinates each for the first
        // cell and for the size of the grid.
        const int positionOfPointCount = (1 + 2 + 2) * sizeof(int);
        BitConverter.TryWriteBytes(data.AsSpan(positionOfPointCount), -1);
        Assert.Throws<InvalidDataException>(() => read.Deserialize(data[..length]));
    }
}
