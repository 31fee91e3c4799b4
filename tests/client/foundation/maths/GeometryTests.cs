using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class GeometryTests
{
    static readonly List<Vector2> square = [new(0, 0), new(1, 0), new(1, 1), new(0, 1)];

    [Fact]
    public void Points_and_shapes_exactly_on_an_edge_are_treated_as_documented()
    {
        // Points on the edge are inside, unless the edge is excluded. The heights of 3D boxes do not count.
        Vector2 min = new(1, 1), max = new(3, 3);
        Assert.True(MathUtils.PointInCircle(center: min, radius: 2f, new(3, 1)));
        Assert.True(MathUtils.PointInAABB(min, max, 3f, 1f));
        Assert.False(MathUtils.PointInAABB(min, max, 3f, 2f, excludeEdge: true));
        Assert.True(MathUtils.PointInAABB(new Vector3(1, 50, 1), new Vector3(3, 60, 3), 3f, 2f));
        Assert.True(MathUtils.PointInAABB(new Int2(1, 1), new Int2(3, 3), 3, 3));

        // The upper limits do not belong to this range, and 5 is the upper limit of x.
        Assert.False(MathUtils.IsWithinRange(coord: new(5, 5), min: new(0, 0), max: new(5, 10)));

        // Shapes that only touch do not overlap.
        Assert.False(MathUtils.CircleOverlapCircle(Vector2.Zero, 1f, new(2, 0), 1f));
        Assert.False(MathUtils.CircleOverlapAABB(new(0, 2), radius: 1f, min, max));
        Assert.True(MathUtils.CircleOverlapAABB(new(0, 2), radius: 1.01f, min, max));

        // A point on the line itself counts as left of it.
        Assert.True(MathUtils.IsPointLeft(Vector2.Zero, Vector2.UnitX, Vector2.UnitX));
    }

    [Fact]
    public void A_box_is_rotated_counter_clockwise()
    {
        // The box is 4 wide and 2 high. After a rotation by 90 degrees, it is 2 wide and 4 high.
        Vector2 center = new(10, 10), size = new(4, 2);
        Assert.True(MathUtils.PointInOBB(center, size, angle: 90f, center + new Vector2(0, 1.9f)));
        Assert.False(MathUtils.PointInOBB(center, size, angle: 90f, center + new Vector2(1.9f, 0)));

        // After 30 degrees, its right end points upwards.
        Assert.True(MathUtils.PointInOBB(center, size, angle: 30f, center + new Vector2(1.6f, 0.9f)));
        Assert.False(MathUtils.PointInOBB(center, size, angle: 30f, center + new Vector2(1.6f, -0.9f)));
    }

    /// <summary>The result is -1 if the boxes are apart, 1 if the left one contains the right one, and 0 if they only intersect.</summary>
    [Theory]
    [InlineData(0, 0, 2, 2, 2, 0, 4, 2, 0)]     // Boxes that share an edge intersect.
    [InlineData(0, 0, 2, 2, 0, 0, 2, 2, 1)]
    [InlineData(0, 0, 4, 4, 1, 1, 2, 2, 1)]
    [InlineData(1, 1, 2, 2, 0, 0, 4, 4, 0)]     // The right box contains the left one, which counts as an intersection.
    [InlineData(0, 0, 2, 2, 3, 0, 4, 2, -1)]
    public void Two_boxes_are_apart_or_intersect_or_one_contains_the_other(
        int leftMinX, int leftMinY, int leftMaxX, int leftMaxY, int rightMinX, int rightMinY, int rightMaxX, int rightMaxY, int expected)
    {
        Int2 lmin = new(leftMinX, leftMinY), lmax = new(leftMaxX, leftMaxY);
        Int2 rmin = new(rightMinX, rightMinY), rmax = new(rightMaxX, rightMaxY);
        Assert.Equal(expected, MathUtils.AABBIntersect(lmin, lmax, rmin, rmax));
        Assert.Equal(expected, MathUtils.AABBIntersect((Vector2)lmin, lmax, rmin, rmax));

        // If the boxes are apart, they have no common part, and the old values stay.
        Int2 old = new(-7, -7), min = old, max = old;
        var areApart = expected < 0;
        Assert.Equal(!areApart, MathUtils.GetOverlapped(lmin, lmax, rmin, rmax, ref min, ref max));
        Assert.Equal(areApart ? old : Int2.Max(lmin, rmin), min);
        Assert.Equal(areApart ? old : Int2.Min(lmax, rmax), max);
    }

    [Fact]
    public void Distances_are_measured_to_the_nearest_point_of_an_edge()
    {
        // The first segment has no length, so it is a point at the origin.
        Assert.Equal(5f, MathUtils.PointToSegment(new(3, 4), Vector2.Zero, Vector2.Zero));
        Assert.Equal(1f, MathUtils.PointToSegment(new(2, 1), Vector2.Zero, new(5, 0)));
        Assert.Equal(0f, MathUtils.PointToPolygon(new(3, 4), [], loop: true));      // An empty polygon has no edge.

        // The point is to the left of the square. The left edge leads from the last corner back to the first, so it only exists with loop.
        Assert.Equal(0.5f, MathUtils.PointToPolygon(new(-0.5f, 0.5f), square, loop: true));
        Assert.True(MathUtils.PointToPolygon(new(-0.5f, 0.5f), square, loop: false) > 0.5f);
    }

    [Fact]
    public void The_winding_of_a_polygon_and_the_points_inside_it_are_found()
    {
        // The lower right corner of the square has the index 1. Its corners are in counter-clockwise order (1), and then in reverse (-1).
        Assert.Equal((1, 1), (MathUtils.FindLR(square), MathUtils.CCW(square)));
        Assert.Equal(-1, MathUtils.CCW([.. square.AsEnumerable().Reverse()]));

        // This polygon has a notch at its upper side, in which the second point lies.
        List<Vector2> notched = [new(0, 0), new(4, 0), new(4, 4), new(2, 1), new(0, 4)];
        Assert.True(MathUtils.PointInPolygon(new(1, 1), notched));
        Assert.False(MathUtils.PointInPolygon(new(2, 2), notched));
        Assert.True(MathUtils.PolygonContainPolygon([new(-1, -1), new(2, -1), new(2, 2), new(-1, 2)], square));

        // The line through the corner (0, 0) is perpendicular to the normal, so it runs along the x axis. It meets the opposite edge at
        // x = 3.
        Assert.Equal(3f, MathUtils.GetRayLengthForPoly([new(0, 0), new(3, -1), new(3, 1), new(-5, 2)], idx: 0, normal: new(0, -1)));
    }

    /// <summary>The segment is on the x axis, and the circle has the radius 2 around the origin.</summary>
    [Theory]
    [InlineData(-0.5f, 0.5f, 0, 0f)]        // The whole segment is inside the circle.
    [InlineData(0f, 4f, 1, 2f)]             // The segment starts inside.
    [InlineData(-4f, 4f, 2, -2f)]
    [InlineData(-4f, -3f, 0, 0f)]           // The whole segment is outside.
    public void The_crossings_of_a_segment_and_a_circle_are_counted(float from, float to, int crossingCount, float first)
    {
        Vector2 r0 = default, r1 = default;
        Assert.Equal(crossingCount, MathUtils.SegmentIntersectCircle(new(from, 0), new(to, 0), Vector2.Zero, 2f, ref r0, ref r1));
        if (crossingCount > 0) Assert.Equal(new Vector2(first, 0), r0);

        // A segment that touches the circle crosses it once. For a segment without a length, the result is -1.
        Assert.Equal(1, MathUtils.SegmentIntersectCircle(new(-1, 2), new(1, 2), Vector2.Zero, 2f, ref r0, ref r1));
        Assert.Equal(-1, MathUtils.SegmentIntersectCircle(new(1, 2), new(1, 2), Vector2.Zero, 2f, ref r0, ref r1));
    }

    [Fact]
    public void A_line_is_split_into_its_parts_outside_and_inside_a_circle()
    {
        // The line crosses the circle from the left to the right, returns to the centre, and leaves the circle at the top.
        List<Vector2> line = [new(-3, 0), new(3, 0), new(0, 0), new(0, 3)];
        Assert.True(MathUtils.PolygonIntersectCircle(line, Vector2.Zero, radius: 1f, out var outside, out var inside));
        Assert.Equal([[new(-3, 0), new(-1, 0)], [new(1, 0), new(3, 0), new(1, 0)], [new(0, 1), new(0, 3)]], outside);
        Assert.Equal([[new(-1, 0), new(1, 0)], [new(1, 0), new(0, 0), new(0, 1)]], inside);
    }

    [Fact]
    public void A_ray_hits_the_end_points_of_a_segment_but_nothing_at_its_own_origin()
    {
        // The first ray hits the upper end of the segment, the second one misses it, and the third one leads away from the segment.
        Vector2 a = new(2, 0), b = new(2, 2);
        Assert.True(MathUtils.Ray2Segment2D(Vector2.Zero, new(1, 1), a, b));
        Assert.False(MathUtils.Ray2Segment2D(Vector2.Zero, new(1, 1.01f), a, b));
        Assert.False(MathUtils.Ray2Segment2D(Vector2.Zero, new(-1, -0.5f), a, b));
        // A ray that starts on the segment does not hit it.
        Assert.False(MathUtils.Ray2Segment2D(new(2, 1), new(1, 0), a, b));
    }

    [Fact]
    public void Position_rotation_and_scale_are_extracted_from_a_matrix()
    {
        var rotation = Rotation.Euler(30, 40, 50);
        var matrix = Matrix.Place(new(1, 2, 3), rotation, new(2, 3, 4));
        Assert.Equal(new Vector3(1, 2, 3), MathUtils.ExtractPosition(matrix));
        Assert.True(MathUtils.Equal(new(2, 3, 4), MathUtils.ExtractScale(matrix), 1e-5f));
        // For equal rotations, the dot product is 1 or -1.
        Assert.True(MathF.Abs(Quaternion.Dot(rotation, MathUtils.ExtractRotation(matrix))) > 0.99999f);

        // The point is the sum of the corners, multiplied by their weights: (1, 2) = 1/4 * (0, 0) + 1/4 * (4, 0) + 1/2 * (0, 4).
        var weights = MathUtils.GetBarycentric(new(0, 0), new(4, 0), new(0, 4), new(1, 2));
        Assert.Equal(new Vector2(0.25f, 0.25f), weights);
    }
}
