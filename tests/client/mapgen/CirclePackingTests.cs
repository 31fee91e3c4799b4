using Trelm.Engine.Tests;
using Trelm.Map;
using Trelm.MapGen;

namespace Trelm.Tests;

/// <summary>Tests how circles are distributed over a rectangle without overlaps.</summary>
public sealed class CirclePackingTests : DrawingTest
{
    /// <summary>Creates circles at random positions, which overlap at first.</summary>
    /// <param name="region">Width and height of the rectangle.</param>
    static CirclePackingCells CreateRandom(
        float region, float density, CirclePackingCells.RandomMethod method = CirclePackingCells.RandomMethod.Normal)
    {
        CirclePackingCells packing = new(method);
        packing.InitCell(Vector2.Zero, new(region), 1f, 4f);
        packing.GenerateRandom(new(0.1f, 0.5f), density, seed: 5);
        return packing;
    }

    /// <summary>Checks that circles inside the rectangle do not overlap, and that not too many were pushed out of it.</summary>
    static void AssertNoOverlaps(CirclePackingCells packing)
    {
        var inside = packing.circles.Where(circle => circle.cellIndex >= 0).ToArray();
        Assert.True(inside.Length > packing.circles.Count / 2);
        for (var i = 0; i < inside.Length; i++)
            for (var j = 0; j < i; j++)
            {
                var overlap = inside[i].radius + inside[j].radius - Vector2.Distance(inside[i].center, inside[j].center);
                Assert.True(overlap < 0.011f);
            }
    }

    [Theory]
    [InlineData(CirclePackingCells.RandomMethod.Normal)]
    [InlineData(CirclePackingCells.RandomMethod.Grid)]
    [InlineData(CirclePackingCells.RandomMethod.Scaled)]
    public void Circles_do_not_overlap_after_processing(CirclePackingCells.RandomMethod method)
    {
        var packing = CreateRandom(40f, 0.5f, method);
        // The same seed creates the same circles again.
        var sameCircles = CreateRandom(40f, 0.5f, method).circles;
        Assert.Equal(packing.circles.Select(static circle => circle.center), sameCircles.Select(static circle => circle.center));
        Assert.InRange(packing.circles.Max(static circle => circle.radius), 1.3f, 1.5f);
        packing.Process();
        AssertNoOverlaps(packing);
        // GetCircle finds each circle by a point inside it, even if this point lies in the next cell.
        var circlesInCells = packing.circles.Where(static circle => circle.cellIndex >= 0);
        Assert.All(circlesInCells, circle => Assert.NotNull(packing.GetCircle(circle.center.X + 0.9f, circle.center.Y)));
        // After some circles were deleted, the cells contain the new id of each remaining one exactly once.
        packing.RemoveCircles(static circle => circle.id % 3 == 0 || circle.cellIndex < 0);
        Assert.Equal(Enumerable.Range(0, packing.circles.Count), packing.cells.SelectMany(static cell => cell).Order());
    }

    [Fact]
    public void Circles_are_moved_to_the_centres_of_map_nodes()
    {
        MapInfo map = new();
        map.Create(20, 20, 20, 20, 1, 1);
        map.LoadAll(editor: true);
        var nodes = map.mapDataEditor!;
        var packing = CreateRandom(30f, 0.2f);
        packing.AlignCircle(nodes);
        Assert.All(packing.circles.Where(static circle => circle.cellIndex >= 0), circle =>
        {
            var (x, y) = nodes.GetNodeCoord(circle.center.X, circle.center.Y);
            Assert.Equal(nodes.GetNodePosition(x, y), circle.center);
        });
    }

    [Fact]
    public void Demonstration_pushes_circles_apart_frame_by_frame()
    {
        var demo = new GameObject("demo").Add<CirclePackingDemo>();
        demo.region = new(20f);
        demo.randomSeed = false;
        demo.seed = 5;
        demo.GenerateRandom();
        demo.StartProcess();
        for (var i = 0; i < 300; i++) GameLoop.Step();
        AssertNoOverlaps(demo.cells!);
    }

    [Fact]
    public void Graphics_card_pushes_circles_apart_as_well()
    {
        using CirclePackingGenerator generator = new();
        Assert.InRange(generator.GenerateRandom(Vector2.Zero, new(60f), new(0.1f, 0.5f), 1f, 0.5f, 9), 2, 1000);
        AssertNoOverlaps(generator.cells!);
    }

    [Fact]
    public void Processing_ends_although_a_circle_is_stuck_between_two_permanent_ones()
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
    public void Exclusion_removes_the_circles_that_it_covers(CirclePackingCells.ExcludeMethod method, float distance, bool isCovered)
    {
        CirclePackingCells packing = new(CirclePackingCells.RandomMethod.Normal) { excludeMethod = method };
        packing.InitCell(Vector2.Zero, new(16f), 1f, 8f);
        packing.AddCircle(new() { center = new(2f, 4f), radius = 2f, exclude = true });
        packing.AddCircle(new() { center = new(2f + distance, 4f) });
        packing.ProcessExclude();
        Assert.Equal(isCovered, packing.circles[1].cellIndex < 0);
    }
}
