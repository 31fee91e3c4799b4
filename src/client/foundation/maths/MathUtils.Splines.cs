using System.Runtime.InteropServices;

namespace Trelm.Foundation;

// The borders and paths of the map are made from these curves. Do not change which points these methods return, or how many: the map would
// look different.
public static partial class MathUtils
{
    /// <summary>Two unit vectors count as having the same direction if their dot product is at least this value.</summary>
    const float SameDirectionDot = 0.999f;

    /// <summary>
    /// A curve counts as straight at a point if the dot product of the directions before and after the point is at least this value. The
    /// point is then left out.
    /// </summary>
    const float StraightCurveDot = 0.995f;

    /// <summary>
    /// Weights for smoothing a point: its own weight, that of each direct neighbour, and that of each neighbour after these.
    /// </summary>
    static readonly float[] gaussianWeights = [0.4026f, 0.2442f, 0.0545f];

    /// <summary>Copy of the outline that <see cref="Smooth"/> reads while it changes the original.</summary>
    static Vector2[] vector2ArrCache = new Vector2[128];

    /// <summary>
    /// Returns a point on a Hermite curve from p0 to p1, where t goes from 0 to 1. The curve has the tangents m0 at p0 and m1 at p1.
    /// </summary>
    public static float HermiteLerp(float p0, float p1, float m0, float m1, float t)
    {
        var t2 = t * t;
        var t3 = t2 * t;
        return (2f * t3 - 3f * t2 + 1f) * p0 + (3f * t2 - 2f * t3) * p1 + (t3 - 2f * t2 + t) * m0 + (t3 - t2) * m1;
    }

    /// <inheritdoc cref="HermiteLerp(float, float, float, float, float)"/>
    public static Vector2 HermiteLerp(Vector2 p0, Vector2 p1, Vector2 m0, Vector2 m1, float t) =>
        new(HermiteLerp(p0.X, p1.X, m0.X, m1.X, t), HermiteLerp(p0.Y, p1.Y, m0.Y, m1.Y, t));

    /// <inheritdoc cref="HermiteLerp(float, float, float, float, float)"/>
    public static Vector3 HermiteLerp(Vector3 p0, Vector3 p1, Vector3 m0, Vector3 m1, float t) => new(
        HermiteLerp(p0.X, p1.X, m0.X, m1.X, t),
        HermiteLerp(p0.Y, p1.Y, m0.Y, m1.Y, t),
        HermiteLerp(p0.Z, p1.Z, m0.Z, m1.Z, t));

    /// <summary>
    /// Fills <paramref name="spline"/> with a smooth curve through the points. Straight parts get fewer points than bends.
    /// </summary>
    /// <param name="minDist">
    /// Despite its name, the highest distance between two samples of the curve. Samples on straight parts are left out.
    /// </param>
    /// <param name="smooth">
    /// Divides the length of the tangents: with a higher value, the curve stays closer to the straight lines between the points.
    /// </param>
    /// <param name="loop">True for a closed curve. Its first point has to be repeated as its last one.</param>
    public static void HermiteSpline(List<Vector2> points, float minDist, float smooth, bool loop, List<Vector2> spline)
    {
        var count = points.Count;
        spline.Clear();
        if (count == 0) return;
        // This is only an estimate of the number of curve points, to avoid that the list grows several times.
        spline.EnsureCapacity((int)MathF.Ceiling(points.Capacity * 1.5f));
        var lastDirection = Vector2.Zero;
        for (var i = 0; i < count - 1; i++)
        {
            var start = points[i];
            var end = points[i + 1];
            // The first and the last point of a loop are the same, so the neighbour that is missing at one end is found at the other end.
            var beforeStart = start;
            if (i > 0) beforeStart = points[i - 1];
            else if (loop) beforeStart = points[count - 2];
            var afterEnd = end;
            if (i + 2 < count) afterEnd = points[i + 2];
            else if (loop) afterEnd = points[1];
            // Leave out a straight part together with its start, which lies on the same line as the points around it. But always keep the
            // first part, because it contains the start of the curve.
            if (i > 0 && AreOnLine(beforeStart, start, end, afterEnd)) continue;

            var startTangent = (end - beforeStart).Normalised() * (1f / smooth);
            var endTangent = (afterEnd - start).Normalised() * (1f / smooth);
            var sampleCount = (int)MathF.Floor(Vector2.Distance(start, end) / minDist) + 1;
            for (var sample = 0; sample < sampleCount; sample++)
            {
                var point = HermiteLerp(start, end, startTangent, endTangent, (float)sample / sampleCount);
                if (spline.Count > 0)
                {
                    var direction = (point - spline[^1]).Normalised();
                    // Leave out samples at which the curve is almost straight, but always keep the last one before the end.
                    var canBeLeftOut = spline.Count > 1 && sample < sampleCount - 1;
                    if (canBeLeftOut && Vector2.Dot(lastDirection, direction) >= StraightCurveDot) continue;
                    lastDirection = direction;
                }
                spline.Add(point);
            }
        }
        spline.Add(points[count - 1]);
    }

    /// <summary>
    /// Returns a curve that follows the points, with the given direction at each point. Returns null if there are no points, or if the
    /// number of directions is different.
    /// </summary>
    /// <param name="segment">Number of curve points for each pair of neighbouring points.</param>
    public static List<Vector2>? HermiteSplineProjected(List<Vector2>? points, List<Vector2>? dirs, int segment)
    {
        if (points is not { Count: > 0 } || dirs?.Count != points.Count) return null;

        List<Vector2> curve = new(Math.Max(segment, 0) * points.Count + 1);
        var step = 1f / segment;
        for (var i = 0; i < points.Count - 1; i++)
        {
            var toNext = points[i + 1] - points[i];
            var chord = toNext.Normalised();
            var normal = Perpendicular(chord);
            // Leave out the points of a straight part, because the curve is almost the same without them. The first part is needed for the
            // start of the curve.
            if (i > 0 && IsSameDirection(chord, dirs[i + 1]) && IsSameDirection(chord, dirs[i])) continue;

            var startSlope = Slope(chord, dirs[i]);
            var endSlope = Slope(chord, dirs[i + 1]);
            var length = toNext.Length();
            for (var j = 0; j < segment; j++)
            {
                var t = j * step;
                var t2 = t * t;
                var t3 = t2 * t;
                // This is a Hermite curve that starts and ends on the straight line, so only the slopes at its ends count.
                var distanceFromChord = ((t3 - 2f * t2 + t) * startSlope + (t3 - t2) * endSlope) * length;
                curve.Add(points[i] + toNext * t + normal * distanceFromChord);
            }
        }
        curve.Add(points[^1]);
        return curve;
    }

    /// <summary>
    /// Smooths a closed outline by replacing each point with a weighted mean of itself and its four nearest neighbours. This is repeated
    /// <paramref name="iter"/> times, but done at least once.
    /// </summary>
    public static void Smooth(List<Vector2> polygon, int iter)
    {
        var points = CollectionsMarshal.AsSpan(polygon);
        var count = points.Length;
        if (vector2ArrCache.Length < count) vector2ArrCache = new Vector2[count];
        var ownWeight = gaussianWeights[0];
        var nearWeight = gaussianWeights[1];
        var farWeight = gaussianWeights[2];
        for (var pass = Math.Max(iter, 1); pass > 0; pass--)
        {
            points.CopyTo(vector2ArrCache);
            var old = vector2ArrCache.AsSpan(0, count);
            for (var i = 0; i < count; i++)
            {
                points[i] = old[i] * ownWeight
                    + old[(i + 1) % count] * nearWeight
                    + old[(i - 1 + count) % count] * nearWeight
                    + old[(i + 2) % count] * farWeight
                    + old[(i - 2 + count) % count] * farWeight;
            }
        }
    }

    /// <summary>
    /// Removes inner points at which the line is almost straight, until there are no more. A line counts as straight at a point if the dot
    /// product of its directions before and after the point is at least the tolerance.
    /// </summary>
    public static void Optimize(List<Vector2> polygon, float tolerance)
    {
        var countBefore = -1;
        while (polygon.Count != countBefore && polygon.Count > 2)
        {
            countBefore = polygon.Count;
            var points = CollectionsMarshal.AsSpan(polygon);
            var previous = points[0];
            var keptCount = 1;
            for (var i = 1; i < countBefore - 1; i++)
            {
                // Compare each point with the neighbours that it had at the start of this pass.
                var point = points[i];
                var directionBefore = (point - previous).Normalised();
                var directionAfter = (points[i + 1] - point).Normalised();
                var isStraight = Vector2.Dot(directionBefore, directionAfter) >= tolerance;
                if (!isStraight) points[keptCount++] = point;
                previous = point;
            }
            points[keptCount++] = points[^1];
            polygon.RemoveRange(keptCount, countBefore - keptCount);
        }
    }

    /// <summary>Returns true when four successive points are almost on one straight line.</summary>
    static bool AreOnLine(Vector2 first, Vector2 second, Vector2 third, Vector2 fourth)
    {
        var direction = (third - second).Normalised();
        return IsSameDirection(direction, second - first) && IsSameDirection(direction, fourth - third);
    }

    /// <summary>Returns true when a vector has almost the same direction as a unit vector.</summary>
    static bool IsSameDirection(Vector2 unitVector, Vector2 vector) => Vector2.Dot(unitVector, vector.Normalised()) >= SameDirectionDot;

    /// <summary>
    /// Returns the slope of a direction against a chord, which is the straight line between two curve points. This is the tangent of the
    /// angle between the two, and it is positive to the left of the chord. Both vectors must have the length 1.
    /// </summary>
    static float Slope(Vector2 chord, Vector2 dir)
    {
        var cosine = Vector2.Dot(chord, dir);
        var slope = cosine switch
        {
            // The tangent is infinite at 90 degrees and negative above, so it cannot be used. Take a steep slope instead.
            < 0.01f => 4f,
            // Up to about 8 degrees, the direction counts as parallel to the chord.
            > 0.99f => 0f,
            _ => MathF.Sqrt(1f - cosine * cosine) / cosine,
        };
        return Cross(chord, dir) < 0f ? -slope : slope;
    }
}
