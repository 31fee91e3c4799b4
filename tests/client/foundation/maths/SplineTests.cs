using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class SplineTests
{
    static List<Vector2> Spline(float minDist, bool loop, params List<Vector2> points) => Spline(minDist, 1f, loop, points);

    static List<Vector2> Spline(float minDist, float smooth, bool loop, List<Vector2> points)
    {
        // The function has to remove this point from the list before it adds the curve.
        List<Vector2> spline = [new(9, 9)];
        MathUtils.HermiteSpline(points, minDist, smooth, loop, spline);
        return spline;
    }

    [Fact]
    public void A_short_curve_has_only_its_end_points() =>
        Assert.Equal([new(0, 0), new(1, 0)], Spline(minDist: 5f, loop: false, new(0, 0), new(1, 0)));

    [Fact]
    public void A_straight_curve_keeps_only_a_few_of_its_samples()
    {
        // The curve has four parts with a length of 10. The two parts in the middle have no samples, because they are on one line with the
        // parts around them. The first part keeps three samples and the last part one. With the end of the curve, this makes five points.
        var spline = Spline(minDist: 1f, loop: false, new(0, 0), new(10, 0), new(20, 0), new(30, 0), new(40, 0));
        Assert.Equal(5, spline.Count);

        // The first part always keeps its first two samples, which set the direction of the curve, and its last one. The samples are about
        // one unit apart, so the last one lies shortly before 10.
        Assert.Equal(new(0, 0), spline[0]);
        Assert.InRange(spline[2].X, 8f, 10f);

        // The last part keeps only its last sample. Then comes the end of the curve.
        Assert.InRange(spline[3].X, 38f, 40f);
        Assert.Equal(new(40, 0), spline[4]);
    }

    [Fact]
    public void A_closed_curve_has_the_same_direction_at_its_start_and_its_end()
    {
        var spline = Spline(minDist: 0.1f, loop: true, new(0, 0), new(4, 0), new(4, 4), new(0, 4), new(0, 0));
        var startDirection = Vector2.Normalize(spline[1] - spline[0]);
        var endDirection = Vector2.Normalize(spline[^1] - spline[^2]);
        Assert.True(Vector2.Dot(startDirection, endDirection) > 0.9f);
        Assert.Equal(spline[0], spline[^1]);
        Assert.Empty(Spline(minDist: 1f, loop: false));     // Without points, there is no curve.

        // With a higher smooth value, the curve extends less beyond the corners. With the value 1, it would reach x = 4.18.
        var smoother = Spline(minDist: 0.1f, smooth: 4f, loop: true, [new(0, 0), new(4, 0), new(4, 4), new(0, 4), new(0, 0)]);
        Assert.InRange(smoother.Max(point => point.X), 4f, 4.1f);
    }

    [Fact]
    public void A_projected_curve_passes_each_point_in_the_given_direction()
    {
        // Each point needs a direction.
        List<Vector2> points = [new(0, 0), new(4, 0)];
        Assert.Null(MathUtils.HermiteSplineProjected(points, null, segment: 2));
        Assert.Null(MathUtils.HermiteSplineProjected(points, [Vector2.UnitX], segment: 2));

        // With two samples, the curve has a point in the middle.
        Assert.Equal([new(0, 0), new(2, 0), new(4, 0)], MathUtils.HermiteSplineProjected(points, [Vector2.UnitX, Vector2.UnitX], 2));
        // At a right angle to the line, the slope would be infinite, so the function uses a fixed slope of 4. In the middle, the distance
        // from the line is slope * length / 8. The length is 4, too, so this is 4 * 4 / 8 = 2.
        Assert.Equal([new(0, 0), new(2, 2), new(4, 0)], MathUtils.HermiteSplineProjected(points, [Vector2.UnitY, Vector2.UnitX], 2));
        Assert.Equal([new(0, 0), new(2, -2), new(4, 0)], MathUtils.HermiteSplineProjected(points, [-Vector2.UnitY, Vector2.UnitX], 2));
        Assert.Equal([new(0, 0), new(2, -2), new(4, 0)], MathUtils.HermiteSplineProjected(points, [Vector2.UnitX, Vector2.UnitY], 2));
        // Without samples, only the end is left.
        Assert.Equal([new(4, 0)], MathUtils.HermiteSplineProjected(points, [Vector2.UnitY, Vector2.UnitX], segment: 0));

        // The first part of the curve has three samples. The second part, from (4, 0) to (8, 0), is straight, so it needs no samples. The
        // end, (8, 0), follows.
        points.Add(new(8, 0));
        Assert.Equal(3 + 1, MathUtils.HermiteSplineProjected(points, [Vector2.UnitY, Vector2.UnitX, Vector2.UnitX], segment: 3)!.Count);
    }

    [Fact]
    public void Smoothing_replaces_each_point_by_a_weighted_mean_of_its_neighbours()
    {
        // The weights of the point itself, of its two neighbours, and of the two points behind these.
        const float OwnWeight = 0.4026f, NearWeight = 0.2442f, FarWeight = 0.0545f;
        List<Vector2> square = [new(-1, -1), new(1, -1), new(1, 1), new(-1, 1)], twice = [.. square];
        // The parameter "iter" is the number of passes. With 0, there is one pass, too.
        MathUtils.Smooth(square, iter: 0);
        // In a square, the direct neighbours cancel each other out. The point itself and twice the opposite corner are left.
        Assert.True(MathUtils.Equal(square[0].X, -1f * OwnWeight + 2f * FarWeight, 1e-6f));

        // A second pass leads to the same result as two passes in one call.
        MathUtils.Smooth(square, iter: 1);
        MathUtils.Smooth(twice, iter: 2);
        Assert.Equal(square, twice);

        // Only the first of these points is not 0, so each point receives the weight that the first one has for it.
        List<Vector2> spike = [new(0, 1), default, default, default, default, default];
        MathUtils.Smooth(spike, iter: 1);
        Assert.Equal([OwnWeight, NearWeight, FarWeight, 0f, FarWeight, NearWeight], spike.Select(point => point.Y));
    }

    [Fact]
    public void Optimising_removes_points_on_straight_lines()
    {
        // The line leads to the right, and turns upwards at (2, 0).
        List<Vector2> line = [new(0, 0), new(1, 0), new(2, 0), new(2, 1), new(2, 2)], unchanged = [.. line], onlyEnds = [.. line];
        MathUtils.Optimize(line, tolerance: 0.99f);
        Assert.Equal([new(0, 0), new(2, 0), new(2, 2)], line);

        // The tolerance is compared with dot products from -1 to 1. With 1.1, all points are kept, and with -1, only the ends are.
        MathUtils.Optimize(unchanged, tolerance: 1.1f);
        MathUtils.Optimize(onlyEnds, tolerance: -1f);
        Assert.Equal(5, unchanged.Count);
        Assert.Equal([new(0, 0), new(2, 2)], onlyEnds);
    }
}
