using Trelm.Map;

namespace Trelm.Tests;

/// <summary>Tests calculations on the hexagon grid. Pairs of numbers are columns and rows, unless a variable is called axial.</summary>
public sealed class HexagonTests
{
    [Theory]
    [InlineData(0, 0, 0, 0, 0)]
    [InlineData(0, 0, -1, 1, 1)]    // Odd rows are shifted to the right by half a node.
    [InlineData(0, 0, 1, 1, 2)]
    [InlineData(0, 1, 1, 2, 1)]
    [InlineData(2, 3, 5, 7, 5)]
    [InlineData(0, -1, 0, -2, 1)]
    public void Distance_is_the_number_of_steps_between_nodes(int ax, int ay, int bx, int by, int steps)
    {
        Assert.Equal(steps, Hexagon.DistanceROffset(new(ax, ay), new(bx, by)));
        Assert.Equal(steps, Hexagon.DistanceROffset(new(bx, by), new(ax, ay)));
    }

    [Fact]
    public void Conversion_to_other_coordinates_and_back_returns_the_same_node()
    {
        // Sqrt3h is the inner radius of a hexagon divided by its outer radius.
        const float InnerRadius = 2.5f, OuterRadius = InnerRadius / Hexagon.Sqrt3h;
        var layout = CreateGrid(9, 7, InnerRadius).transform;

        // These are the nodes up to a distance of 6 from node (-1, -1). They are given by their column and row, which the names of the
        // methods call "ROffset". Some of the coordinates are negative.
        foreach (var (x, y) in Hexagon.GetRangeROffsetIter(-1, -1, distance: 6))
        {
            // Axial coordinates count the steps along two axes: q points to the east, and r to the north-east.
            var (q, r) = Hexagon.ROffsetToAxial(x, y);
            Assert.Equal(new(x, y), Hexagon.ROffsetFromAxial(q, r));

            // "Pointy" coordinates stand for the centres of the nodes and for their corners. From a centre, a step along the axial axis q
            // adds (2, -1), and a step along r adds (1, 1).
            var pointy = Hexagon.ROffsetToPointy(x, y);
            Assert.Equal(new(2 * q + r, r - q), pointy);
            Assert.Equal(new(x, y), Hexagon.ROffsetFromPointy(pointy.X, pointy.Y));

            // A position just inside of the right edge still belongs to the node.
            var centre = Hexagon.ROffsetToWorld(x, y, layout);
            Assert.Equal(new(x, y), Hexagon.ROffsetFromWorld(centre.X + InnerRadius - 0.1f, centre.Y, layout));

            // The "Pointy" grid consists of the centres and the corners of all nodes. Only at the centres, the difference of both
            // coordinates is a multiple of 3.
            for (var corner = 0; corner < 6; corner++)
            {
                var cornerPosition = Hexagon.GetHexCorner(centre, OuterRadius, corner);
                var cornerPoint = Hexagon.PointyFromWorld(cornerPosition.X, cornerPosition.Y, layout);
                Assert.NotEqual(0, (cornerPoint.X - cornerPoint.Y) % 3);
                var convertedBack = Hexagon.PointyToWorld(cornerPoint.X, cornerPoint.Y, layout);
                Assert.Equal(0f, Vector2.Distance(cornerPosition, convertedBack), 0.001f);
            }
        }
    }

    [Fact]
    public void Directions_run_clockwise_and_the_opposite_direction_leads_back()
    {
        // With this inner radius, the centres of neighbouring nodes are exactly 1 apart.
        var layout = CreateGrid(1, 1, innerRadius: 0.5f).transform;
        foreach (var (x, y) in new Int2[] { new(0, 0), new(0, 1), new(3, -1), new(-2, -4) })
            for (var dir = 0; dir < 6; dir++)
            {
                var neighbour = Hexagon.GetNeighbourROffset(x, y, dir);

                // Direction 0 is the north-east, 60 degrees above the x axis. Each following direction lies 60 degrees further clockwise.
                var angle = (60 - dir * 60) * MathF.PI / 180f;
                var offset = Hexagon.ROffsetToWorld(neighbour.X, neighbour.Y, layout) - Hexagon.ROffsetToWorld(x, y, layout);
                Assert.Equal(0f, Vector2.Distance(new(MathF.Cos(angle), MathF.Sin(angle)), offset), 0.001f);

                // Both methods return the direction to the neighbour. The first one takes the start first, the second one the target.
                Assert.Equal(dir, Hexagon.ConnectedDir(new(x, y), neighbour));
                Assert.Equal(dir, Hexagon.GetDirectionROffset(neighbour, new(x, y)));

                // The opposite direction leads back, and two steps in the same direction lead to the node at the distance 2.
                Assert.Equal(new(x, y), Hexagon.GetNeighbourROffset(neighbour.X, neighbour.Y, Hexagon.GetOppDirection(dir)));
                Assert.Equal(Hexagon.GetNeighbourROffset(neighbour.X, neighbour.Y, dir), Hexagon.GetNeighbourROffset(x, y, dir, dist: 2));

                // A node also has a corner between each direction and the next one. The node beyond this corner is reached by one step in
                // each of the two directions.
                var beyondCorner = Hexagon.GetNeighbourROffsetAniso(x, y, dir);
                Assert.Equal(Hexagon.GetNeighbourROffset(neighbour.X, neighbour.Y, (dir + 1) % 6), beyondCorner);
                Assert.Equal(
                    Hexagon.GetNeighbourROffsetAniso(beyondCorner.X, beyondCorner.Y, dir),
                    Hexagon.GetNeighbourROffsetAniso(x, y, dir, dist: 2));
            }

        // These nodes are not neighbours, so no direction leads from one to the other.
        Assert.Equal(-1, Hexagon.ConnectedDir(new(0, 0), new(1, 1)));

        // Between these axial positions, there is no direction either, because the way leads across a corner.
        Assert.Equal(-1, Hexagon.GetDirectionAxial(new(2, -1), new(0, 0)));

        // The directions are numbered from 0 to 5.
        Assert.Throws<IndexOutOfRangeException>(() => Hexagon.GetNeighbourROffset(0, 0, dir: 6));
    }

    [Theory]
    [InlineData(0.2f, 0.1f, 0, 0)]
    [InlineData(1.5f, 0f, 2, 0)]            // Halves are rounded to the even number.
    [InlineData(0.5f, 0.5f, 0, 1)]          // Both are rounded to 0, but their sum is 1. The second coordinate makes up for this.
    [InlineData(-0.4f, -0.4f, 0, -1)]       // Both are rounded to 0, but their sum is nearer to -1.
    public void Axial_coordinates_with_fractions_are_rounded_to_the_nearest_node(float q, float r, int nodeQ, int nodeR)
    {
        Hexagon.HexRoundAxial(q, r, out var x, out var y);
        Assert.Equal((nodeQ, nodeR), (x, y));
    }

    [Fact]
    public void Nodes_of_rings_ranges_and_lines_have_a_fixed_order()
    {
        // The ring around node (0, 0) starts in the west and runs clockwise. Nodes are given by their column and row, and rows are counted
        // towards the north.
        Int2[] expectedRing = [new(-1, 0), new(-1, 1), new(0, 1), new(1, 0), new(0, -1), new(-1, -1)];
        var ring = Hexagon.GetNeighbourROffsetIter(0, 0, distance: 1);
        Assert.Equal(expectedRing, ring);
        Assert.Equal(expectedRing, ring);       // The result can be enumerated again.
        Assert.Empty(Hexagon.GetNeighbourROffsetIter(0, 0, distance: 0));

        // All nodes up to a distance are sorted by their axial x, and from top to bottom for the same x.
        Assert.Equal(
            [new(-1, 1), new(-1, 0), new(0, 1), new(0, 0), new(0, -1), new(1, 0), new(1, -1)],
            Hexagon.GetRangeAxialIter(0, 0, distance: 1));

        // A line begins and ends with the given nodes, even if both are the same.
        Assert.Equal([new(0, 0), new(1, 0), new(2, 0), new(3, 0)], Hexagon.GetLineAxialIter(new(0, 0), new(3, 0)));
        Assert.Equal([new(2, 5)], Hexagon.GetLineROffsetIter(new(2, 5), new(2, 5)));

        // The methods that fill a list return the same nodes, and remove what was in the list before.
        var nodes = new List<Int2> { new(99, 99) };
        for (var distance = 1; distance < 5; distance++)
        {
            Assert.Equal(Hexagon.GetNeighbourROffsetIter(4, -3, distance), Hexagon.GetNeighbourROffsetList(4, -3, distance, nodes));
            Assert.Equal(Hexagon.GetNeighbourCount(distance), nodes.Count);
            Assert.All(nodes, node => Assert.Equal(distance, Hexagon.DistanceROffset(new(4, -3), node)));
            Assert.Equal(Hexagon.GetRangeROffsetIter(4, -3, distance), Hexagon.GetRangeROffsetList(4, -3, distance, nodes));
            Assert.Equal(Hexagon.GetRangeCount(distance), nodes.Distinct().Count());
        }

        // A line on the ground finds the nodes below it by checking points at regular intervals. The centres of these nodes are 2 apart, so
        // a step of 0.7 misses none. A step of 0 would never reach the end, so it is refused.
        var layout = CreateGrid(10, 10, innerRadius: 1f).transform;
        var start = Hexagon.ROffsetToWorld(1, 1, layout);
        var end = Hexagon.ROffsetToWorld(5, 1, layout);
        Assert.Equal([new(1, 1), new(2, 1), new(3, 1), new(4, 1), new(5, 1)], Hexagon.GetLineROffsetList(start, end, step: 0.7f, layout));
        Assert.Throws<ArgumentOutOfRangeException>(() => Hexagon.GetLineROffsetList(start, end, step: 0f, layout));
    }

    [Theory]
    [InlineData(1, 0, 0)]
    [InlineData(1, -1, 1)]
    [InlineData(1, -3, 2)]
    [InlineData(-1, -1, 3)]
    [InlineData(-1, 0, 4)]
    [InlineData(-1, 1, 5)]
    [InlineData(0, -1, 4)]      // Exactly to the south-west, the result is not the nearest corner.
    public void Vector_points_to_one_of_the_six_corners(int q, int r, int corner)
    {
        // The axial axis q points to the east, and r to the north-east. The corners are numbered clockwise from the upper right.
        Assert.Equal(corner, Hexagon.GetDirectionPointy(q, r));
        Assert.Equal(corner, Hexagon.GetDirectionROffsetPointy(default, Hexagon.ROffsetFromAxial(q, r)));
    }

    [Fact]
    public void Offsets_can_be_rotated_and_reflected_around_a_node()
    {
        Int2 offset = new(2, 1), pivot = new(3, 5);

        // Six rotations by 60 degrees are a full turn, and rotations in opposite directions cancel each other.
        Assert.Equal(offset, Hexagon.GetROffsetRotate(offset, times: 6, clockwise: true));
        var rotatedOffset = Hexagon.GetROffsetRotate(offset, times: 2, clockwise: true);
        Assert.Equal(offset, Hexagon.GetROffsetRotate(rotatedOffset, times: 2, clockwise: false));

        // A clockwise rotation turns the east to the south-east.
        Assert.Equal(new(1, -1), Hexagon.RotateAxial(new(1, 0), clockwise: true));

        // Rotate the node at the offset from the pivot. Three rotations by 60 degrees have the same result as its reflection at the pivot.
        var rotated = Hexagon.GetROffsetRotateAroundPivot(pivot, offset, times: 3, clockwise: true);
        Assert.Equal(rotated, Hexagon.ReflectROffset(pivot, Hexagon.GetROffsetFromPivotAndOffset(pivot, offset)));
    }

    [Fact]
    public void Corners_that_do_not_fit_into_the_array_are_left_out()
    {
        // All six corners fit into the elements 1 to 6. The last one is the corner at the top.
        const float Height = 5f, Radius = 2f;
        var corners = new Vector3[7];
        Hexagon.GetHexCorners(new(0f, Height, 0f), Radius, corners, offset: 1);
        Assert.Equal(default, corners[0]);
        Assert.Equal(new(0f, Height, Radius), corners[6]);

        // From element 5 on, only two corners fit. The others are not written to the start of the array: element 3 is still the corner at
        // the bottom of the first hexagon.
        Hexagon.GetHexCorners(default, Radius, corners, offset: 5);
        Assert.Equal(new(0f, Height, -Radius), corners[3]);
    }

    [Theory]
    [InlineData(1, 1, 2, 2)]
    [InlineData(2, 2, 5, 3.5)]      // The second row is shifted by one inner radius, and overlaps the first one by half an outer radius.
    [InlineData(3, 0, 6, 0)]        // Without rows, the grid has no height.
    public void Centre_of_a_grid_is_the_origin_of_the_world(int columns, int rows, float width, float height)
    {
        // The expected width is given in inner radii of a node, and the height in outer radii.
        const float InnerRadius = 1f, OuterRadius = InnerRadius / Hexagon.Sqrt3h;
        var grid = CreateGrid(columns, rows, InnerRadius);
        Assert.Equal(0f, Vector2.Distance(new(width * InnerRadius, height * OuterRadius), grid.mapSize), 0.0001f);

        // Node (0, 0) lies in the corner of the grid, so its centre is one radius away from there.
        Assert.Equal(grid.mapSize * -0.5f + grid.radius, Hexagon.ROffsetToWorld(0, 0, grid.transform));
    }

    [Fact]
    public void Scripts_can_call_the_grid_methods()
    {
        using var scripts = new LuaState();
        ScriptBindings.Register(scripts.Classes);
        scripts.Globals.Set("layout", CreateGrid(10, 10, 2.5f).transform);

        // The result has the eastern neighbour of node (0, 0), node (2, 5) after it was converted to a position and back, and the number of
        // neighbours.
        Assert.Equal("1 0;2 5;6", scripts.RunText<string>("""
            local Hex = Hexagons.Hexagon
            local neighbour = Hex.GetNeighbourROffset(0, 0, 1)
            local position = Hex.ROffsetToWorld(2, 5, layout)
            local node = Hex.ROffsetFromWorld(position.x, position.y, layout)
            local ring = Hex.GetNeighbourROffsetList(0, 0, 1, {})
            return neighbour.x .. " " .. neighbour.y .. ";" .. node.x .. " " .. node.y .. ";" .. #ring
            """));
    }

    static HexagonMap CreateGrid(int columns, int rows, float innerRadius)
    {
        var grid = new HexagonMap();
        grid.Init(new(columns, rows), innerRadius);
        return grid;
    }
}
