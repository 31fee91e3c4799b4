using static Trelm.Foundation.MiscUtil;

namespace Trelm.Tests.Foundation;

/// <summary>
/// Tests of the mesh builders. They read the lists that all builders share, because a finished mesh may have given its own copy of the data
/// to the graphics card.
/// </summary>
public class MeshBuilderTests
{
    static void AssertNear(Vector2 expected, Vector2 actual) => Assert.True(Vector2.Distance(expected, actual) < 1e-5f, $"{actual}");

    [Fact]
    public void The_corners_of_a_hexagon_go_clockwise_from_the_upper_right()
    {
        // The first vertex is the centre. With the radius 2, the x coordinate of the corners at the sides is the square root of 3.
        CreateHexMesh(outerRadius: 2f);
        const float X = 1.7320508f;
        Assert.Equal([default, new(X, 0, 1), new(X, 0, -1), new(0, 0, -2), new(-X, 0, -1), new(-X, 0, 1), new(0, 0, 2)], vertexCache);

        // In the texture, the corners are on a circle with the radius 0.5, and are turned clockwise by 90 degrees. The first corner is at
        // 30 degrees in the mesh and at -60 degrees in the texture. The last one is at 90 degrees in the mesh and at 0 degrees in the
        // texture.
        AssertNear(new(0.5f + 0.5f * 0.5f, 0.5f - 0.5f * X / 2f), uvCache[1]);
        AssertNear(new(0.5f + 0.5f, 0.5f), uvCache[6]);

        // The last two triangles connect the centre (0) with the corners 5 and 6, and with the corners 6 and 1.
        Assert.Equal([0, 5, 6, 0, 6, 1], indexCache.TakeLast(6));
    }

    [Theory]
    [InlineData(PlaneType.XY, 1f, 2f, 0f)]
    [InlineData(PlaneType.XZ, 1f, 0f, 2f)]
    [InlineData(PlaneType.YZ, 0f, 1f, 2f)]
    public void A_rectangle_lies_in_the_requested_plane_around_its_pivot(PlaneType type, float x, float y, float z)
    {
        // The last vertex is the upper right corner. From the centre, it is at (5, 10), and the pivot is at (4, 8). So the corner is at
        // (1, 2) from the pivot. The rectangle is not divided any further (sub is 1).
        var mesh = CreatePlane(width: 10f, height: 20f, pivotW: 4f, pivotH: 8f, sub: 1, type, VertexLayout.All);
        Assert.Equal(new Vector3(x, y, z), vertexCache[3]);
        Assert.Equal([0, 2, 1, 1, 2, 3], indexCache);
        Assert.Equal([new(0, 0), new(1, 0), new(0, 1), new(1, 1)], uvCache);
        Assert.Equal(4, mesh.Normals.Count);

        // With positions only, the mesh gets no texture coordinates.
        Assert.Equal(0, CreatePlane(width: 1f, height: 1f, pivotW: 0f, pivotH: 0f, sub: 2, type, VertexLayout.Position).Uv0.Count);
    }

    [Fact]
    public void The_normals_of_a_ribbon_hold_its_direction_and_length()
    {
        // The line is 3 units long and is drawn at twice its size, 5 units above the ground.
        Mesh? mesh = null;
        var length = GenerateStripeMesh2D(ref mesh, [new(1, 1), new(1, 4)], scale: 2f, offset: 5f, PlaneType.XZ, closed: false);
        Assert.Equal(3f * 2f, length);

        // Each end of the line has two vertices at the same position. Their normals hold the direction (0, 1) and its opposite, and then
        // the length of the line. Their texture coordinates hold the side of the ribbon, and the distance from the start.
        Assert.Equal([new(2, 5, 2), new(2, 5, 2), new(2, 5, 8), new(2, 5, 8)], vertexCache);
        Assert.Equal([new(0, 1, 6), new(0, -1, 6), new(0, 1, 6), new(0, -1, 6)], normalCache);
        Assert.Equal([new(0, 0), new(1, 0), new(0, 6), new(1, 6)], uvCache);

        // Two triangles connect the vertices of one point with those of the next: 0 and 1 with 2 and 3, and then 2 and 3 with 4 and 5.
        Assert.Equal([0, 2, 3, 0, 3, 1], indexCache);
        GenerateStripeMesh2D(ref mesh, [new(0, 0), new(1, 0), new(2, 0)], scale: 1f, offset: 0f, PlaneType.XZ, closed: false);
        Assert.Equal([2, 4, 5, 2, 5, 3], indexCache.TakeLast(6));

        // Lines with one point or none have no length, and use the same mesh again.
        var same = mesh;
        Assert.Equal(0f, GenerateStripeMesh2D(ref mesh, [new(1, 1)], scale: 2f, offset: 5f, PlaneType.XZ, closed: true));
        Assert.Equal((2, 0), (mesh!.VertexCount, indexCache.Count));
        Assert.Equal(0f, GenerateAreaBorder2D(ref mesh, [], offset: 0f, closed: true));
        Assert.Equal(0, mesh!.VertexCount);
        Assert.Same(same, mesh);
    }

    [Fact]
    public void Both_ends_of_a_closed_border_have_the_same_direction()
    {
        Mesh? mesh = null;
        List<Vector2> square = [new(0, 0), new(4, 0), new(4, 4), new(0, 4), new(0, 0)];
        // The result is the length of the border, which has four sides with a length of 4.
        Assert.Equal(4 * 4f, GenerateAreaBorder2D(ref mesh, square, offset: 1f, closed: true));

        // Each of the five points has two vertices, so those of the last point begin at index 8. The normals contain the direction of the
        // border. At the first and the last point, it leads from the neighbour (0, 4) to the neighbour (4, 0).
        Assert.Equal(new Vector3(4, -4, 0), normalCache[0]);
        Assert.Equal(new Vector3(4, -4, 0), normalCache[8]);

        // The third point is (4, 4), and its vertices begin at index 4. Their height is the offset 1. The last two triangles connect the
        // fourth point (vertices 6 and 7) with the fifth (8 and 9).
        Assert.Equal(new Vector3(4, 1, 4), vertexCache[4]);
        Assert.Equal([6, 8, 9, 6, 9, 7], indexCache.TakeLast(6));
    }

    [Fact]
    public void A_border_with_too_many_vertices_is_split_into_several_meshes()
    {
        List<Mesh> meshes = [];
        List<Vector2> points = [.. Enumerable.Range(0, 32501).Select(i => new Vector2(i, 0))];
        // Each of these meshes has at most 65,000 vertices, and each point needs two. So the first mesh is full after 32,500 points, and
        // the last point is alone in the second mesh. The result is the length of the whole border.
        Assert.Equal(32500f, GenerateAreaBorder2D(meshes, points, offset: 0f, closed: false));
        Assert.Equal([65000, 2], meshes.Select(mesh => mesh.VertexCount));
        // Triangles only connect points of the same mesh, so the border has a gap between two meshes. The shared lists still hold the
        // second mesh. Its two vertices belong to a single point, so it has no triangles.
        Assert.Empty(indexCache);
        // The texture coordinates continue those of the first mesh.
        Assert.Equal(new Vector2(0, 32500), uvCache[0]);
    }
}
