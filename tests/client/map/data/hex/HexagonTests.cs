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
        var layout = CreateGrid(9, 7, 2.5f).transform;

        // Some of these nodes have negative coordinates.
        foreach (var (x, y) in Hexagon.GetRangeROffsetIter(-1, -1, 6))
        {
            var (q, r) = Hexagon.ROffsetToAxial(x, y);
            Assert.Equal(new(x, y), Hexagon.ROffsetFromAxial(q, r));
            var pointy = Hexagon.ROffsetToPointy(x, y);
            Assert.Equal(new(2 * q + r, r - q), pointy);
            Assert.Equal(new(x, y), Hexagon.ROffsetFromPointy(pointy.X, pointy.Y));

            // A position just inside of the right edge still belongs to the node.
            var centre = Hexagon.ROffsetToWorld(x, y, layout);
            Assert.Equal(new(x, y), Hexagon.ROffsetFromWorld(centre.X + 2.4f, centre.Y, layout));

            for (var corner = 0; corner < 6; corner++)
            {
                var cornerPosition = Hexagon.GetHexCorner(centre, 2.5f / Hexagon.Sqrt3h, corner);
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
        var layout = CreateGrid(1, 1, 0.5f).transform;
        foreach (var (x, y) in new Int2[] { new(0, 0), new(0, 1), new(3, -1), new(-2, -4) })
            for (var dir = 0; dir < 6; dir++)
            {
                var neighbour = Hexagon.GetNeighbourROffset(x, y, dir);
                var angle = (60 - dir * 60) * MathF.PI / 180f;
                var offset = Hexagon.ROffsetToWorld(neighbour.X, neighbour.Y, layout) - Hexagon.ROffsetToWorld(x, y, layout);
                Assert.Equal(0f, Vector2.Distance(new(MathF.Cos(angle), MathF.Sin(angle)), offset), 0.001f);
                Assert.Equal(dir, Hexagon.ConnectedDir(new(x, y), neighbour));
                Assert.Equal(dir, Hexagon.GetDirectionROffset(neighbour, new(x, y)));
                Assert.Equal(new(x, y), Hexagon.GetNeighbourROffset(neighbour.X, neighbour.Y, Hexagon.GetOppDirection(dir)));
                Assert.Equal(Hexagon.GetNeighbourROffset(neighbour.X, neighbour.Y, dir), Hexagon.GetNeighbourROffset(x, y, dir, 2));

                // The node beyond corner number dir is also reached by a step in this direction and one in the next direction.
                var acrossCorner = Hexagon.GetNeighbourROffsetAniso(x, y, dir);
                Assert.Equal(Hexagon.GetNeighbourROffset(neighbour.X, neighbour.Y, (dir + 1) % 6), acrossCorner);
                Assert.Equal(
                    Hexagon.GetNeighbourROffsetAniso(acrossCorner.X, acrossCorner.Y, dir), Hexagon.GetNeighbourROffsetAniso(x, y, dir, 2));
            }
        Assert.Equal(-1, Hexagon.ConnectedDir(new(0, 0), new(1, 1)));
        Assert.Equal(-1, Hexagon.GetDirectionAxial(new(2, -1), new(0, 0)));
        Assert.Throws<IndexOutOfRangeException>(() => Hexagon.GetNeighbourROffset(0, 0, 6));
    }

    [Theory]
    [InlineData(0.5f, 0.5f, 0, 1)]      // Halves are rounded to the even number.
    [InlineData(1.5f, 0f, 2, 0)]
    [InlineData(-0.4f, -0.4f, 0, -1)]
    [InlineData(0.2f, 0.1f, 0, 0)]
    public void Axial_coordinates_with_fractions_are_rounded_to_the_nearest_node(float q, float r, int nodeQ, int nodeR)
    {
        Hexagon.HexRoundAxial(q, r, out var x, out var y);
        Assert.Equal((nodeQ, nodeR), (x, y));
    }

    [Fact]
    public void Nodes_of_rings_ranges_and_lines_have_a_fixed_order()
    {
        Int2[] expectedRing = [new(-1, 0), new(-1, 1), new(0, 1), new(1, 0), new(0, -1), new(-1, -1)];
        var ring = Hexagon.GetNeighbourROffsetIter(0, 0, 1);
        Assert.Equal(expectedRing, ring);
        Assert.Equal(expectedRing, ring);       // The result can be enumerated again.
        Assert.Equal(
            [new(-1, 1), new(-1, 0), new(0, 1), new(0, 0), new(0, -1), new(1, 0), new(1, -1)], Hexagon.GetRangeAxialIter(0, 0, 1));
        Assert.Equal([new(0, 0), new(1, 0), new(2, 0), new(3, 0)], Hexagon.GetLineAxialIter(new(0, 0), new(3, 0)));
        Assert.Equal([new(2, 5)], Hexagon.GetLineROffsetIter(new(2, 5), new(2, 5)));
        Assert.Empty(Hexagon.GetNeighbourROffsetIter(0, 0, 0));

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

        var layout = CreateGrid(10, 10, 1f).transform;
        var start = Hexagon.ROffsetToWorld(1, 1, layout);
        var end = Hexagon.ROffsetToWorld(5, 1, layout);
        Assert.Equal([new(1, 1), new(2, 1), new(3, 1), new(4, 1), new(5, 1)], Hexagon.GetLineROffsetList(start, end, 0.7f, layout));
        Assert.Throws<ArgumentOutOfRangeException>(() => Hexagon.GetLineROffsetList(start, end, 0f, layout));
    }

    [Theory]
    [InlineData(0, -1, 4)]
    [InlineData(1, 0, 0)]
    [InlineData(1, -1, 1)]
    [InlineData(-1, 0, 4)]
    [InlineData(-1, 1, 5)]
    [InlineData(1, -3, 2)]
    [InlineData(-1, -1, 3)]
    public void Vector_points_to_one_of_the_six_corners(int q, int r, int corner)
    {
        Assert.Equal(corner, Hexagon.GetDirectionPointy(q, r));
        Assert.Equal(corner, Hexagon.GetDirectionROffsetPointy(default, Hexagon.ROffsetFromAxial(q, r)));
    }

    [Fact]
    public void Offsets_can_be_rotated_and_reflected_around_a_node()
    {
        Int2 offset = new(2, 1), pivot = new(3, 5);
        Assert.Equal(offset, Hexagon.GetROffsetRotate(offset, 6, clockwise: true));
        Assert.Equal(offset, Hexagon.GetROffsetRotate(Hexagon.GetROffsetRotate(offset, 2, clockwise: true), 2, clockwise: false));
        Assert.Equal(new(1, -1), Hexagon.RotateAxial(new(1, 0), clockwise: true));

        // Three rotations by 60 degrees have the same result as a reflection.
        var rotated = Hexagon.GetROffsetRotateAroundPivot(pivot, offset, 3, clockwise: true);
        Assert.Equal(rotated, Hexagon.ReflectROffset(pivot, Hexagon.GetROffsetFromPivotAndOffset(pivot, offset)));
    }

    [Fact]
    public void Corners_that_do_not_fit_into_the_array_are_left_out()
    {
        var corners = new Vector3[7];
        Hexagon.GetHexCorners(new(0f, 5f, 0f), 2f, corners, 1);
        Assert.Equal(default, corners[0]);
        Assert.Equal(new(0f, 5f, 2f), corners[6]);
        Hexagon.GetHexCorners(default, 2f, corners, 5);
        Assert.Equal(new(0f, 5f, -2f), corners[3]);
    }

    [Theory]
    [InlineData(1, 1, 2, 2)]
    [InlineData(2, 2, 5, 3.5)]
    [InlineData(3, 0, 6, 0)]
    public void Centre_of_a_grid_is_the_origin_of_the_world(int columns, int rows, float width, float height)
    {
        var grid = CreateGrid(columns, rows, 1f);
        Assert.Equal(0f, Vector2.Distance(new(width, height / Hexagon.Sqrt3h), grid.mapSize), 0.0001f);
        Assert.Equal(grid.mapSize * -0.5f + grid.radius, Hexagon.ROffsetToWorld(0, 0, grid.transform));
    }

    [Fact]
    public void Scripts_can_call_the_grid_methods()
    {
        using var scripts = new LuaState();
        ScriptBindings.Register(scripts.Classes);
        scripts.Globals.Set("layout", CreateGrid(10, 10, 2.5f).transform);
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
