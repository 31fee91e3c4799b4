using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class VoronoiTests
{
    static List<Vector2> Scatter(int count)
    {
        MathUtils.Random random = new(3);
        return [.. Enumerable.Range(0, count).Select(_ => new Vector2(random.GetRange(-9f, 9f), random.GetRange(-9f, 9f)))];
    }

    static float Area(List<Vector2> polygon) =>
        polygon.Select((point, i) => MathUtils.Cross(point, polygon[(i + 1) % polygon.Count])).Sum() / 2f;

    [Fact]
    public void Regions_share_out_the_bounds_to_the_nearest_site()
    {
        var sites = Scatter(60);
        VoronoiHelper helper = new();
        helper.GenerateVoronoi(sites, new(-10), new(10), -1f);
        Assert.Equal(400f, helper.regions.Sum(Area), 1);
        for (var i = 0; i < 200; i++)
        {
            Vector2 point = new(i % 20 - 9.7f, i / 20 * 2 - 9.7f);
            var nearest = sites.IndexOf(sites.MinBy(site => Vector2.DistanceSquared(site, point)));
            Assert.True(MathUtils.PointInPolygon(point, helper.regions[nearest]));
        }
        Assert.All(helper.regions.Zip(helper.regionMeshs), pair => Assert.Equal((pair.First.Count + 1, 1), (pair.Second.VertexCount, pair.Second.GetIndices()[^1])));

        helper.GenerateVoronoi([default], new(-10), new(10), 10f);
        Assert.Equal(129, helper.polyBounding.Count);
        Assert.Equal(128 * 3, helper.regionMeshs[0].GetIndices().Length);
    }

    [Fact]
    public void Triangles_hold_no_site_in_their_circle_and_fill_the_hull()
    {
        var sites = Scatter(200);
        sites.Add(sites[5]);        // twice the same place is one site
        VoronoiDiagram diagram = new(sites);
        for (var i = 0; i < diagram.Vertices.Count; i++)
        {
            var radius = Vector2.Distance(diagram.Vertices[i], sites[diagram.Triangles[i * 3]]);
            Assert.All(sites, site => Assert.True(Vector2.Distance(site, diagram.Vertices[i]) >= radius * 0.9999f));
        }
        // for n sites of which h lie on the hull
        var hull = diagram.Edges.Count(edge => edge.Kind == VoronoiDiagram.EdgeKind.Ray);
        Assert.Equal(2 * 200 - 2 - hull, diagram.Vertices.Count);
        Assert.Equal(3 * 200 - 3 - hull, diagram.Edges.Count);
    }

    [Fact]
    public void Neighbours_share_an_edge_inside_the_bounds()
    {
        VoronoiDiagram diagram = new([new(0, 0), new(4, 0), new(2, 3), new(2, -9)]);
        Assert.Equal([1, 2, 3], diagram.GetNeighbours(0, new(-10), new(10)).Order());
        Assert.Equal([0], diagram.GetNeighbours(1, new(1, -1), new(3, 0)));

        VoronoiDiagram row = new([new(0, 0), new(4, 0), new(2, 0)]);
        Assert.Equal([0, 1], row.GetNeighbours(2, new(-10), new(10)).Order());
        Assert.Empty(row.Triangles);
        Assert.Empty(new VoronoiDiagram([]).Edges);
    }
}
