using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class VoronoiTests
{
    /// <summary>Returns random points in a square from -9 to 9. They are the same in every run.</summary>
    static List<Vector2> RandomPoints(int count)
    {
        MathUtils.Random random = new(3);
        return [.. Enumerable.Range(0, count).Select(_ => new Vector2(random.GetRange(-9f, 9f), random.GetRange(-9f, 9f)))];
    }

    /// <summary>Returns the area of a polygon whose corners are in counter-clockwise order.</summary>
    static float Area(List<Vector2> polygon) =>
        polygon.Select((point, i) => MathUtils.Cross(point, polygon[(i + 1) % polygon.Count])).Sum() / 2f;

    [Fact]
    public void Each_region_contains_the_points_that_are_nearest_to_its_site()
    {
        var sites = RandomPoints(60);
        VoronoiHelper helper = new();
        // With a negative radius, a rectangle is divided. Its regions cover the whole area of 20 times 20.
        helper.GenerateVoronoi(sites, new(-10), new(10), circleBoundingRadius: -1f);
        Assert.Equal(20f * 20f, helper.regions.Sum(Area), 1);

        // Each point of a grid is in the region of the nearest site.
        for (var i = 0; i < 200; i++)
        {
            Vector2 point = new(i % 20 - 9.7f, i / 20 * 2 - 9.7f);
            var nearest = sites.IndexOf(sites.MinBy(site => Vector2.DistanceSquared(site, point)));
            Assert.True(MathUtils.PointInPolygon(point, helper.regions[nearest]));
        }

        // The mesh of a region consists of the site and the corners. Its last triangle ends at the first corner, which has the index 1.
        foreach (var (region, mesh) in helper.regions.Zip(helper.regionMeshs))
        {
            Assert.Equal(region.Count + 1, mesh.VertexCount);
            Assert.Equal(1, mesh.GetIndices()[^1]);
        }

        // A circle is made of 128 points, the first of which is repeated as the last. With a single site, the whole circle is one region,
        // whose mesh has a triangle for each point.
        helper.GenerateVoronoi([default], new(-10), new(10), circleBoundingRadius: 10f);
        Assert.Equal(128 + 1, helper.polyBounding.Count);
        Assert.Equal(128 * 3, helper.regionMeshs[0].GetIndices().Length);
    }

    [Fact]
    public void No_site_is_inside_the_circle_through_the_corners_of_a_triangle()
    {
        var sites = RandomPoints(200);
        sites.Add(sites[5]);        // Two sites at the same position count as one.
        VoronoiDiagram diagram = new(sites);

        // Each vertex is the centre of the circle through the corners of one triangle.
        for (var i = 0; i < diagram.Vertices.Count; i++)
        {
            var radius = Vector2.Distance(diagram.Vertices[i], sites[diagram.Triangles[i * 3]]);
            Assert.All(sites, site => Assert.True(Vector2.Distance(site, diagram.Vertices[i]) >= radius * 0.9999f));
        }

        // For n sites, h of which are on the outline of all sites, there are 2n - 2 - h triangles and 3n - 3 - h edges. A ray crosses each
        // edge of the outline.
        var outlineCount = diagram.Edges.Count(edge => edge.Kind == VoronoiDiagram.EdgeKind.Ray);
        Assert.Equal(2 * 200 - 2 - outlineCount, diagram.Vertices.Count);
        Assert.Equal(3 * 200 - 3 - outlineCount, diagram.Edges.Count);
    }

    [Fact]
    public void The_cells_of_neighbours_share_an_edge_inside_the_given_rectangle()
    {
        // Site 0 is a neighbour of all others. The last two arguments of GetNeighbours are the corners of the rectangle.
        VoronoiDiagram diagram = new([new(0, 0), new(4, 0), new(2, 3), new(2, -9)]);
        Assert.Equal([1, 2, 3], diagram.GetNeighbours(0, new(-10), new(10)).Order());
        // Inside this smaller rectangle, the cell of site 1 only touches that of site 0.
        Assert.Equal([0], diagram.GetNeighbours(1, new(1, -1), new(3, 0)));

        // Sites on one line have neighbours, but no triangles. The last site is between the other two.
        VoronoiDiagram row = new([new(0, 0), new(4, 0), new(2, 0)]);
        Assert.Equal([0, 1], row.GetNeighbours(2, new(-10), new(10)).Order());
        Assert.Empty(row.Triangles);
        Assert.Empty(new VoronoiDiagram([]).Edges);
    }
}
