using Trelm.Map;

namespace Trelm.Tests;

public sealed class HexagonTests
{
    [Theory]
    [InlineData(0, 0, 0, 0, 0)]
    [InlineData(0, 0, -1, 1, 1)]    // odd rows stand half a node further right
    [InlineData(0, 0, 1, 1, 2)]
    [InlineData(0, 1, 1, 2, 1)]
    [InlineData(2, 3, 5, 7, 5)]
    [InlineData(0, -1, 0, -2, 1)]
    public void Nodes_are_as_far_apart_as_the_steps_between_them(int ax, int ay, int bx, int by, int steps)
    {
        Assert.Equal(steps, Hexagon.DistanceROffset(new(ax, ay), new(bx, by)));
        Assert.Equal(steps, Hexagon.DistanceROffset(new(bx, by), new(ax, ay)));
    }

    [Fact]
    public void Every_way_of_writing_a_node_leads_back_to_it_also_below_zero()
    {
        var layout = Grid(9, 7, 2.5f).transform;
        foreach (var (x, y) in Hexagon.GetRangeROffsetIter(-1, -1, 6))
        {
            var (q, r) = Hexagon.ROffsetToAxial(x, y);
            Assert.Equal(new(x, y), Hexagon.ROffsetFromAxial(q, r));
            var point = Hexagon.ROffsetToPointy(x, y);
            Assert.Equal(new(2 * q + r, r - q), point);
            Assert.Equal(new(x, y), Hexagon.ROffsetFromPointy(point.X, point.Y));

            var centre = Hexagon.ROffsetToWorld(x, y, layout);
            Assert.Equal(new(x, y), Hexagon.ROffsetFromWorld(centre.X + 2.4f, centre.Y, layout));
            for (var corner = 0; corner < 6; corner++)
            {
                var place = Hexagon.GetHexCorner(centre, 2.5f / Hexagon.Sqrt3h, corner);
                var lattice = Hexagon.PointyFromWorld(place.X, place.Y, layout);
                Assert.NotEqual(0, (lattice.X - lattice.Y) % 3);
                Assert.Equal(0f, Vector2.Distance(place, Hexagon.PointyToWorld(lattice.X, lattice.Y, layout)), 0.001f);
            }
        }
    }

    [Fact]
    public void Neighbours_come_clockwise_and_know_the_way_back()
    {
        foreach (var (x, y) in new Int2[] { new(0, 0), new(0, 1), new(3, -1), new(-2, -4) })
            for (var dir = 0; dir < 6; dir++)
            {
                var next = Hexagon.GetNeighbourROffset(x, y, dir);
                var angle = (60 - dir * 60) * MathF.PI / 180f;
                var way = Hexagon.ROffsetToWorld(next.X, next.Y, Grid(1, 1, 0.5f).transform) - Hexagon.ROffsetToWorld(x, y, Grid(1, 1, 0.5f).transform);
                Assert.Equal(0f, Vector2.Distance(new(MathF.Cos(angle), MathF.Sin(angle)), way), 0.001f);
                Assert.Equal(dir, Hexagon.ConnectedDir(new(x, y), next));
                Assert.Equal(dir, Hexagon.GetDirectionROffset(next, new(x, y)));
                Assert.Equal(new(x, y), Hexagon.GetNeighbourROffset(next.X, next.Y, Hexagon.GetOppDirection(dir)));
                Assert.Equal(Hexagon.GetNeighbourROffset(next.X, next.Y, dir), Hexagon.GetNeighbourROffset(x, y, dir, 2));
                // across corner d lies the neighbour's neighbour one further round
                var across = Hexagon.GetNeighbourROffsetAniso(x, y, dir);
                Assert.Equal(Hexagon.GetNeighbourROffset(next.X, next.Y, (dir + 1) % 6), across);
                Assert.Equal(Hexagon.GetNeighbourROffsetAniso(across.X, across.Y, dir), Hexagon.GetNeighbourROffsetAniso(x, y, dir, 2));
            }
        Assert.Equal(-1, Hexagon.ConnectedDir(new(0, 0), new(1, 1)));
        Assert.Equal(-1, Hexagon.GetDirectionAxial(new(2, -1), new(0, 0)));
        Assert.Throws<IndexOutOfRangeException>(() => Hexagon.GetNeighbourROffset(0, 0, 6));
    }

    [Theory]
    [InlineData(0.5f, 0.5f, 0, 1)]      // halves go to the even number
    [InlineData(1.5f, 0f, 2, 0)]
    [InlineData(-0.4f, -0.4f, 0, -1)]
    [InlineData(0.2f, 0.1f, 0, 0)]
    public void A_place_is_rounded_to_the_nearest_node(float q, float r, int nodeQ, int nodeR)
    {
        Hexagon.HexRoundAxial(q, r, out var x, out var y);
        Assert.Equal((nodeQ, nodeR), (x, y));
    }

    [Fact]
    public void Rings_discs_and_lines_keep_their_order_and_can_be_walked_again()
    {
        Int2[] ring = [new(-1, 0), new(-1, 1), new(0, 1), new(1, 0), new(0, -1), new(-1, -1)];
        var nodes = Hexagon.GetNeighbourROffsetIter(0, 0, 1);
        Assert.Equal(ring, nodes);
        Assert.Equal(ring, nodes);
        Assert.Equal([new(-1, 1), new(-1, 0), new(0, 1), new(0, 0), new(0, -1), new(1, 0), new(1, -1)], Hexagon.GetRangeAxialIter(0, 0, 1));
        Assert.Equal([new(0, 0), new(1, 0), new(2, 0), new(3, 0)], Hexagon.GetLineAxialIter(new(0, 0), new(3, 0)));
        Assert.Equal([new(2, 5)], Hexagon.GetLineROffsetIter(new(2, 5), new(2, 5)));
        Assert.Empty(Hexagon.GetNeighbourROffsetIter(0, 0, 0));

        var list = new List<Int2> { new(99, 99) };
        for (var distance = 1; distance < 5; distance++)
        {
            Assert.Equal(Hexagon.GetNeighbourROffsetIter(4, -3, distance), Hexagon.GetNeighbourROffsetList(4, -3, distance, list));
            Assert.Equal(Hexagon.GetNeighbourCount(distance), list.Count);
            Assert.All(list, node => Assert.Equal(distance, Hexagon.DistanceROffset(new(4, -3), node)));
            Assert.Equal(Hexagon.GetRangeROffsetIter(4, -3, distance), Hexagon.GetRangeROffsetList(4, -3, distance, list));
            Assert.Equal(Hexagon.GetRangeCount(distance), list.Distinct().Count());
        }
        var layout = Grid(10, 10, 1f).transform;
        Vector2 from = Hexagon.ROffsetToWorld(1, 1, layout), to = Hexagon.ROffsetToWorld(5, 1, layout);
        Assert.Equal([new(1, 1), new(2, 1), new(3, 1), new(4, 1), new(5, 1)], Hexagon.GetLineROffsetList(from, to, 0.7f, layout));
        Assert.Throws<ArgumentOutOfRangeException>(() => Hexagon.GetLineROffsetList(from, to, 0f, layout));
    }

    [Theory]
    [InlineData(0, -1, 4)]
    [InlineData(1, 0, 0)]
    [InlineData(1, -1, 1)]
    [InlineData(-1, 0, 4)]
    [InlineData(-1, 1, 5)]
    [InlineData(1, -3, 2)]
    [InlineData(-1, -1, 3)]
    public void A_vector_points_to_a_corner(int q, int r, int corner)
    {
        Assert.Equal(corner, Hexagon.GetDirectionPointy(q, r));
        Assert.Equal(corner, Hexagon.GetDirectionROffsetPointy(default, Hexagon.ROffsetFromAxial(q, r)));
    }

    [Fact]
    public void Shapes_turn_and_mirror_around_a_node()
    {
        Int2 offset = new(2, 1), pivot = new(3, 5);
        Assert.Equal(offset, Hexagon.GetROffsetRotate(offset, 6, clockwise: true));
        Assert.Equal(offset, Hexagon.GetROffsetRotate(Hexagon.GetROffsetRotate(offset, 2, true), 2, false));
        Assert.Equal(new(1, -1), Hexagon.RotateAxial(new(1, 0), clockwise: true));
        var turned = Hexagon.GetROffsetRotateAroundPivot(pivot, offset, 3, true);
        Assert.Equal(turned, Hexagon.ReflectROffset(pivot, Hexagon.GetROffsetFromPivotAndOffset(pivot, offset)));
    }

    [Fact]
    public void Corners_fill_no_more_than_the_array()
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
    public void A_grid_lies_around_the_middle_of_the_world(int columns, int rows, float width, float height)
    {
        var grid = Grid(columns, rows, 1f);
        Assert.Equal(0f, Vector2.Distance(new(width, height / Hexagon.Sqrt3h), grid.mapSize), 0.0001f);
        Assert.Equal(grid.mapSize * -0.5f + grid.radius, Hexagon.ROffsetToWorld(0, 0, grid.transform));
    }

    [Fact]
    public void Scripts_reach_the_grid_with_tables_for_pairs_and_layouts()
    {
        using var scripts = new LuaState();
        ScriptBindings.Register(scripts.Classes);
        scripts.Globals.Set("ly", Grid(10, 10, 2.5f).transform);
        Assert.Equal("1 0;2 5;6", scripts.RunText<string>("""
            local Hex = Hexagons.Hexagon
            local near = Hex.GetNeighbourROffset(0, 0, 1)
            local at = Hex.ROffsetToWorld(2, 5, ly)
            local node = Hex.ROffsetFromWorld(at.x, at.y, ly)
            local ring = Hex.GetNeighbourROffsetList(0, 0, 1, {})
            return near.x .. " " .. near.y .. ";" .. node.x .. " " .. node.y .. ";" .. #ring
            """));
    }

    static HexagonMap Grid(int columns, int rows, float innerRadius)
    {
        var grid = new HexagonMap();
        grid.Init(new(columns, rows), innerRadius);
        return grid;
    }
}
