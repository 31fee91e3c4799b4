namespace Trelm.Foundation;

public static partial class MathUtils
{
    /// <summary>Two directions count as parallel when their cross product is smaller than this.</summary>
    const float Parallel = 0.001f;

    /// <summary>
    /// Finds the point where two lines cross, which is p0 + m0 * v0. Returns false and leaves m0 unchanged if the lines are parallel.
    /// </summary>
    public static bool FastRay2Segment2D(Vector2 p0, Vector2 v0, Vector2 p1, Vector2 v1, ref float m0)
    {
        var den = Cross(v0, v1);
        if (MathF.Abs(den) < Parallel) return false;
        m0 = ((p0.Y - p1.Y) * v1.X - (p0.X - p1.X) * v1.Y) / den;
        return true;
    }

    /// <summary>
    /// Returns whether a ray hits a segment. The end points belong to the segment, but the origin does not belong to the ray.
    /// </summary>
    public static bool Ray2Segment2D(Vector2 p, Vector2 v, Vector2 p0, Vector2 p1)
    {
        Vector2 e = (p1 - p0).Normalised(), from = p - p0;
        var t = 0f;
        if (!FastRay2Segment2D(p, v, p0, e, ref t) || t <= 0f) return false;
        var s = MathF.Abs(e.X) >= Parallel ? (from.X + v.X * t) / e.X : (from.Y + v.Y * t) / e.Y;
        return s >= 0f && s <= Vector2.Distance(p0, p1);
    }

    /// <summary>
    /// Returns how often a segment crosses a circle, or -1 if the segment has no length. r0 receives the first crossing and r1 the second.
    /// </summary>
    public static int SegmentIntersectCircle(Vector2 la, Vector2 lb, Vector2 center, float radius, ref Vector2 r0, ref Vector2 r1)
    {
        Vector2 d = lb - la, f = la - center;
        float qa = Vector2.Dot(d, d), qb = 2f * Vector2.Dot(d, f), qc = Vector2.Dot(f, f) - radius * radius;
        if (qa == 0f) return -1;

        var disc = qb * qb - 4f * qa * qc;
        if (disc < 0f) return 0;
        if (disc == 0f)
        {
            var t = -qb / (2f * qa);
            r0 = la + d * t;
            return OnSegment(t) ? 1 : 0;
        }

        var root = MathF.Sqrt(disc);
        float t1 = (-qb - root) / (2f * qa), t2 = (-qb + root) / (2f * qa);
        r1 = la + d * t2;
        r0 = OnSegment(t1) ? la + d * t1 : r1;
        return (OnSegment(t1) ? 1 : 0) + (OnSegment(t2) ? 1 : 0);

        static bool OnSegment(float t) => t >= 0f && t <= 1f;
    }

    /// <summary>
    /// Splits a line of points at a circle, into the pieces outside of it (<paramref name="diff"/>) and those inside
    /// (<paramref name="intersection"/>). The line has to start outside. Returns whether it meets the circle.
    /// </summary>
    public static bool PolygonIntersectCircle(List<Vector2> polygon, Vector2 center, float radius,
        out List<List<Vector2>> diff, out List<List<Vector2>> intersection)
    {
        diff = [];
        intersection = [];
        if (polygon.Count == 0) return false;

        List<Vector2> piece = [polygon[0]];
        bool inside = false, met = false;
        for (var i = 1; i < polygon.Count; i++)
        {
            Vector2 first = default, second = default, end = polygon[i];
            var crossings = SegmentIntersectCircle(polygon[i - 1], end, center, radius, ref first, ref second);
            if (crossings > 0)
            {
                met = true;
                // A segment that crosses the circle twice starts and ends outside of it.
                if (crossings == 2) inside = false;
                (inside ? intersection : diff).Add(piece);
                piece.Add(first);
                if (crossings == 2) intersection.Add([first, second]);
                else inside = !inside;
                piece = [crossings == 2 ? second : first];
            }
            piece.Add(end);
        }
        (inside ? intersection : diff).Add(piece);
        return met;
    }

    /// <summary>
    /// Returns the distance from a corner to the nearest edge that does not touch this corner, or 0 if there is none. It is measured in
    /// both directions along the line that is perpendicular to the normal.
    /// </summary>
    public static float GetRayLengthForPoly(List<Vector2> points, int idx, Vector2 normal)
    {
        Vector2 p = points[idx], r = Perpendicular(normal);
        var nearest = float.MaxValue;
        for (var step = 2; step < points.Count; step++)
        {
            Vector2 a = points[(idx + step - 1) % points.Count], b = points[(idx + step) % points.Count];
            var distance = 0f;
            if (IsPointLeft(p, r, a) != IsPointLeft(p, r, b) && FastRay2Segment2D(p, r, a, b - a, ref distance))
                nearest = MathF.Min(nearest, MathF.Abs(distance));
        }
        return nearest == float.MaxValue ? 0f : nearest;
    }
}
