using Trelm.Engine.Tests;
using Trelm.Map;
using Trelm.MapGen;

namespace Trelm.Tests;

/// <summary>Tests how circles are distributed over a rectangle without overlaps.</summary>
public sealed class CirclePackingTests : DrawingTest
{
    /// <summary>The radius of a circle without its random enlargement.</summary>
    const float Radius = 1f;

    /// <summary>Each radius is enlarged at random by 10% to 50%.</summary>
    static readonly Vector2 enlargement = new(0.1f, 0.5f);

    /// <summary>Creates circles at random positions, which overlap at first.</summary>
    /// <param name="region">Width and height of the rectangle.</param>
    /// <param name="density">The part of the rectangle that the circles cover, approximately.</param>
    static CirclePackingCells CreateRandom(
        float region, float density, CirclePackingCells.RandomMethod method = CirclePackingCells.RandomMethod.Normal)
    {
        CirclePackingCells packing = new(method);
        packing.InitCell(origin: Vector2.Zero, size: new(region), Radius, tile: 4f);
        packing.GenerateRandom(enlargement, density, seed: 5);
        return packing;
    }

    /// <summary>Returns true when a circle lies inside the rectangle. Circles that were pushed out of it or removed have no cell.</summary>
    static bool IsInside(CircleProxy circle) => circle.cellIndex >= 0;

    /// <summary>Checks that circles inside the rectangle do not overlap, and that not too many were pushed out of it.</summary>
    static void AssertNoOverlaps(CirclePackingCells packing)
    {
        var inside = packing.circles.Where(IsInside).ToArray();
        Assert.True(inside.Length > packing.circles.Count / 2);
        for (var i = 0; i < inside.Length; i++)
            for (var j = 0; j < i; j++)
            {
                // Circles may overlap by EPSILON, and rounding can add a little.
                var overlap = inside[i].radius + inside[j].radius - Vector2.Distance(inside[i].center, inside[j].center);
                Assert.True(overlap < CirclePackingCells.EPSILON + 0.001f);
            }
    }

    [Theory]
    [InlineData(CirclePackingCells.RandomMethod.Normal)]
    [InlineData(CirclePackingCells.RandomMethod.Grid)]
    [InlineData(CirclePackingCells.RandomMethod.Scaled)]
    public void Circles_do_not_overlap_after_processing(CirclePackingCells.RandomMethod method)
    {
        var packing = CreateRandom(region: 40f, density: 0.5f, method);

        // The same seed creates the same circles again.
        var sameCircles = CreateRandom(region: 40f, density: 0.5f, method).circles;
        Assert.Equal(packing.circles.Select(static circle => circle.center), sameCircles.Select(static circle => circle.center));

        // Each radius is enlarged at random by 10% to 50%. With so many circles, the largest enlargement is close to the maximum.
        Assert.InRange(packing.circles.Max(static circle => circle.radius), Radius * 1.3f, Radius * 1.5f);

        packing.Process();
        AssertNoOverlaps(packing);

        // GetCircle finds each circle by a point inside it, even if this point lies in the next cell. Circles that were pushed out of the
        // rectangle belong to no cell.
        var circlesInside = packing.circles.Where(IsInside);
        Assert.All(circlesInside, circle => Assert.NotNull(packing.GetCircle(circle.center.X + Radius * 0.9f, circle.center.Y)));

        // Delete every third circle, and those outside of the rectangle. The remaining ones get new ids, and the cells contain each of them
        // exactly once.
        packing.RemoveCircles(static circle => circle.id % 3 == 0 || !IsInside(circle));
        Assert.Equal(Enumerable.Range(0, packing.circles.Count), packing.cells.SelectMany(static cell => cell).Order());
    }

    [Fact]
    public void Circles_are_moved_to_the_centres_of_map_nodes()
    {
        MapInfo map = new();
        map.Create(width: 20, height: 20, nodesPerTileX: 20, nodesPerTileY: 20, tilesPerSectorX: 1, tilesPerSectorY: 1);
        map.LoadAll(editor: true);
        var nodes = map.mapDataEditor!;
        var packing = CreateRandom(region: 30f, density: 0.2f);
        packing.AlignCircle(nodes);

        // AlignCircle() does not move circles outside of the rectangle, so do not check them.
        Assert.All(packing.circles.Where(IsInside), circle =>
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

        // With a fixed seed, the circles are always the same. They are pushed apart once per frame, and 300 frames are enough for them.
        demo.GenerateRandom();
        demo.StartProcess();
        for (var i = 0; i < 300; i++) GameLoop.Step();
        AssertNoOverlaps(demo.cells!);
    }

    [Fact]
    public void Graphics_card_pushes_circles_apart_as_well()
    {
        using CirclePackingGenerator generator = new();
        var passCount = generator.GenerateRandom(origin: Vector2.Zero, size: new(60f), enlargement, Radius, density: 0.5f, seed: 9);

        // The generator stops when no circle was pushed any more, or after 1024 passes. So it has finished if it needs clearly fewer
        // passes.
        Assert.InRange(passCount, 2, 1000);
        AssertNoOverlaps(generator.cells!);
    }

    [Fact]
    public void Processing_ends_although_a_circle_is_stuck_between_two_permanent_ones()
    {
        CirclePackingCells packing = new(CirclePackingCells.RandomMethod.Normal);
        packing.InitCell(origin: Vector2.Zero, size: new(20f), Radius, tile: 4f);

        // The circle in the middle overlaps the other two by the same distance, so their pushes cancel out. The other two are permanent, so
        // they do not move.
        Vector2 middle = new(10f, 10f), toNeighbour = new(1.5f * Radius, 0f);
        packing.AddCircle(new() { center = middle - toNeighbour, permanent = true });
        packing.AddCircle(new() { center = middle });
        packing.AddCircle(new() { center = middle + toNeighbour, permanent = true });
        packing.Process();
        Assert.Equal(middle, packing.circles[1].center);
    }

    [Theory]
    [InlineData(CirclePackingCells.ExcludeMethod.ContainCenter, 2f, true)]      // The centre must lie in the exclusion or on its edge.
    [InlineData(CirclePackingCells.ExcludeMethod.ContainCenter, 2.1f, false)]
    [InlineData(CirclePackingCells.ExcludeMethod.Overlapped, 2.9f, true)]       // Both must overlap, so the radii 2 and 1 are added.
    [InlineData(CirclePackingCells.ExcludeMethod.Overlapped, 3f, false)]
    public void Exclusion_removes_the_circles_that_it_covers(CirclePackingCells.ExcludeMethod method, float distance, bool isCovered)
    {
        CirclePackingCells packing = new(CirclePackingCells.RandomMethod.Normal) { excludeMethod = method };
        packing.InitCell(origin: Vector2.Zero, size: new(16f), Radius, tile: 8f);

        // The exclusion has a radius of 2, and the circle at the given distance has a radius of 1.
        Vector2 center = new(2f, 4f);
        packing.AddCircle(new() { center = center, radius = 2f, exclude = true });
        packing.AddCircle(new() { center = center + new Vector2(distance, 0f) });
        packing.ProcessExclude();
        // A removed circle stays in the list, but does not count as inside the rectangle.
        Assert.Equal(isCovered, !IsInside(packing.circles[1]));
    }
}
