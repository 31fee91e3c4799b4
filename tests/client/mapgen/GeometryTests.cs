using Trelm.MapGen;

namespace Trelm.Tests;

public sealed class GeometryTests : RunTest
{
    static Vector2[] Square(float half) => [new(-half, -half), new(half, -half), new(half, half), new(-half, half)];

    static IEnumerable<(Vector3 A, Vector3 B, Vector3 C)> Faces(Mesh mesh) =>
        mesh.GetIndices().ToArray().Chunk(3).Select(face => (mesh.Positions.Span[face[0]], mesh.Positions.Span[face[1]], mesh.Positions.Span[face[2]]));

    static float Area(Mesh mesh) => Faces(mesh).Sum(static face => Vector3.Cross(face.B - face.A, face.C - face.A).Y / 2f);

    static float SharpestAngle(Mesh mesh) => Faces(mesh).Min(static face =>
        MathF.Min(Maths.Angle(face.B - face.A, face.C - face.A), MathF.Min(Maths.Angle(face.A - face.B, face.C - face.B), Maths.Angle(face.A - face.C, face.B - face.C))));

    [Fact]
    public void Triangles_fill_a_polygon_around_its_hole_and_none_is_thin()
    {
        Polygon polygon = new();
        polygon.AddPolyContour(Square(5f), isHole: false);
        polygon.AddPolyContour(Square(2f), isHole: true);
        var flat = polygon.MeshFromContour(useY: false, edgeFlag: 0f);
        Assert.Equal(84f, Area(flat), 0.01f);
        Assert.True(SharpestAngle(flat) >= 15f);
        foreach (var corner in polygon.MeshFromContour(useY: false, edgeFlag: 3f).Positions.Span)
        {
            var far = MathF.Max(MathF.Abs(corner.X), MathF.Abs(corner.Z));
            Assert.Equal(far is 5f or 2f ? 3f : 0f, corner.Y);
        }
    }

    [Theory]
    [InlineData(203f, 11, 7, 11, 15, 6, 8, 20, 3, 93, 10)]      // points come to lie on edges
    [InlineData(290f, 88, 3, 5, 4, 100, 3, 98, 9, 3, 4)]        // sides part by less than a tenth of a degree
    [InlineData(50f, 0, 0, 10, 10, 10, 0, 0, 10)]               // sides cross
    public void Any_outline_is_filled_in_the_end(float area, params int[] outline)
    {
        Polygon polygon = new();
        polygon.AddPolyContour([.. outline.Chunk(2).Select(static at => new Vector2(at[0], at[1]))], isHole: false);
        Assert.Equal(area, MathF.Abs(Area(polygon.MeshFromContour(useY: false, edgeFlag: 0f))), 0.1f);
    }

    [Fact]
    public void A_band_follows_an_uneven_border()
    {
        Vector2[] border = Ring(400f), inside = Ring(390f);
        var band = BorderRangeHelper.MeshWithBorder(border, -10f);
        Assert.True(BorderRangeHelper.PolygonOffset(border, -10f, out var inner));
        Assert.Equal(Shoelace(border) - Shoelace(inner!), Area(band), 1f);
        Polygon drawn = new();
        drawn.AddPolyContour(border, isHole: false);
        drawn.AddPolyContour(inside, isHole: true);
        Assert.True(SharpestAngle(drawn.MeshFromContour(useY: false, edgeFlag: 0f)) > 14.9f);
        Assert.False(BorderRangeHelper.PolygonOffset(Square(3f), -5f, out _));
        // holes close as the ground grows, whose corners become round
        foreach (var addBorder in (bool[])[false, true])
            Assert.Equal(120f * 120f - (4f - MathF.PI) * 100f - 20f * 20f, Area(BorderRangeHelper.MeshFromBorder(Square(50f), [Square(20f)], 10f, addBorder)), 15f);

        static Vector2[] Ring(float radius) =>
            [.. Enumerable.Range(0, 460).Select(static i => i * MathF.Tau / 460f).Select(angle => new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * (radius + 50f * MathF.Sin(14f * angle)))];

        static float Shoelace(IReadOnlyList<Vector2> corners) =>
            MathF.Abs(corners.Select((corner, i) => corner.X * corners[(i + 1) % corners.Count].Y - corner.Y * corners[(i + 1) % corners.Count].X).Sum() / 2f);
    }

    [Fact]
    public void Points_find_the_nearest_place_of_a_line()
    {
        Assert.Equal(new(1f, 0f, 0f), PointToLine.PointForPointToABLine(default, new(1f, 0f, -1f), new(1f, 0f, 1f)));
        Assert.Equal(new(2f, 0f, 1f), PointToLine.PointForPointToABLine(default, new(2f, 0f, 1f), new(4f, 0f, 3f)));
        Assert.Equal(5f, PointToLine.DisPointToLine(new(0f, 5f, 0f), new(-1f, 0f, 0f), new(1f, 0f, 0f)));
        Assert.Equal(0f, PointToLine.DisPointToLine(new(0.3f, 0.3f, 0.3f), default, new(0.7f, 0.7f, 0.7f)), 0.001f);
        Vector3[] path = [default, new(1f, 2f, 0f), new(3f, 0f, 0f)];
        var curve = ParabolaUtil.PointList(path, 4);
        Assert.Equal((13, path[0], path[2]), (curve.Length, curve[0], curve[^1]));
        // a closed one is as smooth at its joint as elsewhere
        var ring = ParabolaUtil.PointList([.. path, path[0]], 100);
        Assert.InRange(Maths.Angle(ring[1] - ring[0], ring[^1] - ring[^2]), 0f, 5f);
    }

    [Fact]
    public void A_navigation_grid_comes_back_as_it_was_written()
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

        // a point goes with its neighbours
        read.RemoveNaviPoint(0);
        Assert.Equal((2, 2, 0), (read.naviPoints!.Count, read.naviNeighbours!.Count, read.naviNeighbours[0].Count));

        read.Deserialize(new byte[32]);
        Assert.Null(read.naviPoints);
        BitConverter.TryWriteBytes(data.AsSpan(20), -1);
        Assert.Throws<InvalidDataException>(() => read.Deserialize(data[..length]));
    }
}
