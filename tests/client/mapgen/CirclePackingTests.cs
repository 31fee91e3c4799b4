using Trelm.Engine.Tests;
using Trelm.Map;
using Trelm.MapGen;

namespace Trelm.Tests;

public sealed class CirclePackingTests : DrawingTest
{
    static CirclePackingCells Scatter(float region, float density, CirclePackingCells.RandomMethod method = CirclePackingCells.RandomMethod.Normal)
    {
        CirclePackingCells packing = new(method);
        packing.InitCell(Vector2.Zero, new(region), 1f, 4f);
        packing.GenerateRandom(new(0.1f, 0.5f), density, seed: 5);
        return packing;
    }

    static void AssertApart(CirclePackingCells packing)
    {
        var inside = packing.circles.Where(circle => circle.cellIndex >= 0).ToArray();
        Assert.True(inside.Length > packing.circles.Count / 2);
        for (var i = 0; i < inside.Length; i++)
            for (var j = 0; j < i; j++)
                Assert.True(inside[i].radius + inside[j].radius - Vector2.Distance(inside[i].center, inside[j].center) < 0.011f);
    }

    [Theory]
    [InlineData(CirclePackingCells.RandomMethod.Normal)]
    [InlineData(CirclePackingCells.RandomMethod.Grid)]
    [InlineData(CirclePackingCells.RandomMethod.Scaled)]
    public void No_circle_overlaps_another_in_the_end(CirclePackingCells.RandomMethod method)
    {
        var packing = Scatter(40f, 0.5f, method);
        // its seed gives the same ones again
        Assert.Equal(packing.circles.Select(static circle => circle.center), Scatter(40f, 0.5f, method).circles.Select(static circle => circle.center));
        Assert.InRange(packing.circles.Max(static circle => circle.radius), 1.3f, 1.5f);
        packing.Process();
        AssertApart(packing);
        // one is found by a point in it, also over the edge of its cell
        Assert.All(packing.circles.Where(static circle => circle.cellIndex >= 0), circle => Assert.NotNull(packing.GetCircle(circle.center.X + 0.9f, circle.center.Y)));
        packing.RemoveCircles(static circle => circle.id % 3 == 0 || circle.cellIndex < 0);
        Assert.Equal(Enumerable.Range(0, packing.circles.Count), packing.cells.SelectMany(static cell => cell).Order());
    }

    [Fact]
    public void Circles_find_the_nodes_of_a_map()
    {
        MapInfo map = new();
        map.Create(20, 20, 20, 20, 1, 1);
        map.LoadAll(editor: true);
        var nodes = map.mapDataEditor!;
        var packing = Scatter(30f, 0.2f);
        packing.AlignCircle(nodes);
        Assert.All(packing.circles.Where(static circle => circle.cellIndex >= 0), circle =>
        {
            var (x, y) = nodes.GetNodeCoord(circle.center.X, circle.center.Y);
            Assert.Equal(nodes.GetNodePosition(x, y), circle.center);
        });
    }

    [Fact]
    public void A_demonstration_parts_them_frame_by_frame()
    {
        var demo = new GameObject("demo").Add<CirclePackingDemo>(static demo => (demo.region, demo.randomSeed, demo.seed) = (new(20f), false, 5));
        demo.GenerateRandom();
        demo.StartProcess();
        for (var i = 0; i < 300; i++) GameLoop.Step();
        AssertApart(demo.cells!);
    }

    [Fact]
    public void The_graphics_card_parts_them_as_well()
    {
        using CirclePackingGenerator generator = new();
        Assert.InRange(generator.GenerateRandom(Vector2.Zero, new(60f), new(0.1f, 0.5f), 1f, 0.5f, 9), 2, 1000);
        AssertApart(generator.cells!);
    }

    [Fact]
    public void A_circle_wedged_in_between_two_that_stay_ends_the_work()
    {
        CirclePackingCells packing = new(CirclePackingCells.RandomMethod.Normal);
        packing.InitCell(Vector2.Zero, new(20f), 1f, 4f);
        foreach (var x in (float[])[8.5f, 10f, 11.5f]) packing.AddCircle(new() { center = new(x, 10f), permanent = x != 10f });
        packing.Process();
        Assert.Equal(new(10f, 10f), packing.circles[1].center);
    }

    [Theory]
    [InlineData(CirclePackingCells.ExcludeMethod.ContainCenter, 2f, true)]
    [InlineData(CirclePackingCells.ExcludeMethod.ContainCenter, 2.1f, false)]
    [InlineData(CirclePackingCells.ExcludeMethod.Overlapped, 2.9f, true)]
    [InlineData(CirclePackingCells.ExcludeMethod.Overlapped, 3f, false)]
    public void Exclusions_take_away_what_they_cover(CirclePackingCells.ExcludeMethod method, float distance, bool isCovered)
    {
        CirclePackingCells packing = new(CirclePackingCells.RandomMethod.Normal) { excludeMethod = method };
        packing.InitCell(Vector2.Zero, new(16f), 1f, 8f);
        packing.AddCircle(new() { center = new(2f, 4f), radius = 2f, exclude = true });
        packing.AddCircle(new() { center = new(2f + distance, 4f) });
        packing.ProcessExclude();
        Assert.Equal(isCovered, packing.circles[1].cellIndex < 0);
    }
}
