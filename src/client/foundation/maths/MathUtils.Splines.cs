using System.Runtime.InteropServices;

namespace Trelm.Foundation;

// The map's borders and paths are made from these curves. The number of points is part of the result and must stay the same.
public static partial class MathUtils
{
    /// <summary>Two directions count as the same when the dot product of their unit vectors is at least this.</summary>
    const float Straight = 0.999f;

    /// <summary>
    /// Curve points are left out while the direction has changed so little that its dot product with the earlier one is at least this.
    /// </summary>
    const float Turned = 0.995f;

    /// <summary>
    /// Weights for smoothing a point: its own weight, that of each direct neighbour, and that of each neighbour after these.
    /// </summary>
    static readonly float[] gaussianWeights = [0.4026f, 0.2442f, 0.0545f];

    static Vector2[] vector2ArrCache = new Vector2[128];

    public static float HermiteLerp(float p0, float p1, float m0, float m1, float t)
    {
        float t2 = t * t, t3 = t2 * t;
        return (2f * t3 - 3f * t2 + 1f) * p0 + (3f * t2 - 2f * t3) * p1 + (t3 - 2f * t2 + t) * m0 + (t3 - t2) * m1;
    }

    public static Vector2 HermiteLerp(Vector2 p0, Vector2 p1, Vector2 m0, Vector2 m1, float t) =>
        new(HermiteLerp(p0.X, p1.X, m0.X, m1.X, t), HermiteLerp(p0.Y, p1.Y, m0.Y, m1.Y, t));

    public static Vector3 HermiteLerp(Vector3 p0, Vector3 p1, Vector3 m0, Vector3 m1, float t) =>
        new(HermiteLerp(p0.X, p1.X, m0.X, m1.X, t), HermiteLerp(p0.Y, p1.Y, m0.Y, m1.Y, t), HermiteLerp(p0.Z, p1.Z, m0.Z, m1.Z, t));

    /// <summary>
    /// Fills <paramref name="spline"/> with a smooth curve through the points. Straight parts get fewer points than bends.
    /// </summary>
    /// <remarks>The first point of a loop has to be repeated as its last one.</remarks>
    public static void HermiteSpline(List<Vector2> points, float minDist, float smooth, bool loop, List<Vector2> spline)
    {
        var n = points.Count;
        spline.Clear();
        if (n == 0) return;
        spline.EnsureCapacity((int)MathF.Ceiling(points.Capacity * 1.5f));
        var lastDir = Vector2.Zero;
        for (var i = 0; i < n - 1; i++)
        {
            Vector2 p0 = points[i], p1 = points[i + 1];
            var prev = i > 0 ? points[i - 1] : loop ? points[n - 2] : p0;
            var next = i + 2 < n ? points[i + 2] : loop ? points[1] : p1;
            if (i > 0)
            {
                var along = (p1 - p0).Normalised();
                if (Vector2.Dot((p0 - prev).Normalised(), along) >= Straight && Vector2.Dot(along, (next - p1).Normalised()) >= Straight) continue;
            }

            Vector2 m0 = (p1 - prev).Normalised() * (1f / smooth), m1 = (next - p0).Normalised() * (1f / smooth);
            var samples = (int)MathF.Floor(Vector2.Distance(p0, p1) / minDist) + 1;
            for (var s = 0; s < samples; s++)
            {
                var point = HermiteLerp(p0, p1, m0, m1, (float)s / samples);
                if (spline.Count > 0)
                {
                    var dir = (point - spline[^1]).Normalised();
                    if (spline.Count > 1 && s < samples - 1 && Vector2.Dot(lastDir, dir) >= Turned) continue;
                    lastDir = dir;
                }
                spline.Add(point);
            }
        }
        spline.Add(points[n - 1]);
    }

    /// <summary>
    /// Returns a curve that passes each point in the direction given for it. Returns null if there are no points, or not one direction for
    /// each.
    /// </summary>
    public static List<Vector2>? HermiteSplineProjected(List<Vector2>? points, List<Vector2>? dirs, int segment)
    {
        if (points is not { Count: > 0 } || dirs?.Count != points.Count) return null;

        List<Vector2> curve = new(Math.Max(segment, 0) * points.Count + 1);
        var step = 1f / segment;
        for (var i = 0; i < points.Count - 1; i++)
        {
            var d = points[i + 1] - points[i];
            Vector2 chord = d.Normalised(), normal = Perpendicular(chord);
            if (i > 0 && Vector2.Dot(chord, dirs[i + 1].Normalised()) >= Straight && Vector2.Dot(chord, dirs[i].Normalised()) >= Straight) continue;

            float m0 = Slope(chord, dirs[i]), m1 = Slope(chord, dirs[i + 1]), length = d.Length();
            for (var j = 0; j < segment; j++)
            {
                float t = j * step, t2 = t * t, t3 = t2 * t;
                curve.Add(points[i] + d * t + normal * (((t3 - 2f * t2 + t) * m0 + (t3 - t2) * m1) * length));
            }
        }
        curve.Add(points[^1]);
        return curve;
    }

    /// <summary>Smooths a closed outline in place. The number of passes is at least one.</summary>
    public static void Smooth(List<Vector2> polygon, int iter)
    {
        var points = CollectionsMarshal.AsSpan(polygon);
        var n = points.Length;
        if (vector2ArrCache.Length < n) vector2ArrCache = new Vector2[n];
        float self = gaussianWeights[0], near = gaussianWeights[1], far = gaussianWeights[2];
        for (var pass = Math.Max(iter, 1); pass > 0; pass--)
        {
            points.CopyTo(vector2ArrCache);
            var from = vector2ArrCache.AsSpan(0, n);
            for (var i = 0; i < n; i++)
                points[i] = from[i] * self + from[(i + 1) % n] * near + from[(i - 1 + n) % n] * near + from[(i + 2) % n] * far + from[(i - 2 + n) % n] * far;
        }
    }

    /// <summary>
    /// Removes inner points where the line is almost straight, until no such point is left. The line counts as straight if the dot product
    /// of the directions before and after the point is at least the tolerance.
    /// </summary>
    public static void Optimize(List<Vector2> polygon, float tolerance)
    {
        for (var before = -1; polygon.Count != before && polygon.Count > 2;)
        {
            before = polygon.Count;
            var points = CollectionsMarshal.AsSpan(polygon);
            var prev = points[0];
            var kept = 1;
            for (var i = 1; i < before - 1; i++)
            {
                var point = points[i];
                var straight = Vector2.Dot((point - prev).Normalised(), (points[i + 1] - point).Normalised()) >= tolerance;
                if (!straight) points[kept++] = point;
                prev = point;
            }
            points[kept++] = points[^1];
            polygon.RemoveRange(kept, before - kept);
        }
    }

    /// <summary>
    /// Returns the slope of a direction against a chord, which is the straight line between two curve points. This is the tangent of the
    /// angle between the two, at most 4, and positive to the left of the chord.
    /// </summary>
    static float Slope(Vector2 chord, Vector2 dir)
    {
        var along = Vector2.Dot(chord, dir);
        var slope = along < 0.01f ? 4f : along > 0.99f ? 0f : MathF.Sqrt(1f - along * along) / along;
        return Cross(chord, dir) < 0f ? -slope : slope;
    }
}
