namespace Trelm.Foundation;

public static partial class MathUtils
{
    /// <summary>Cross product of two directions below which they count as parallel.</summary>
    const float Parallel = 0.001f;

    /// <summary>
    /// Finds the point where two endless lines cross. The lines go through p0 and p1 in the directions v0 and v1, and cross at p0 + m0 *
    /// v0. Returns false and leaves m0 unchanged if they are parallel.
    /// </summary>
    public static bool FastRay2Segment2D(Vector2 p0, Vector2 v0, Vector2 p1, Vector2 v1, ref float m0)
    {
        var cross = Cross(v0, v1);
        if (MathF.Abs(cross) < Parallel) return false;
        m0 = ((p0.Y - p1.Y) * v1.X - (p0.X - p1.X) * v1.Y) / cross;
        return true;
    }

    /// <summary>
    /// Returns true when a ray hits a segment. The ray starts at <paramref name="p"/> in the direction <paramref name="v"/>. The end points
    /// of the segment count as hit, but a hit at the start of the ray does not count.
    /// </summary>
    public static bool Ray2Segment2D(Vector2 p, Vector2 v, Vector2 p0, Vector2 p1)
    {
        var direction = (p1 - p0).Normalised();
        var positionOnRay = 0f;
        if (!FastRay2Segment2D(p, v, p0, direction, ref positionOnRay)) return false;
        if (positionOnRay <= 0f) return false;

        // Calculate the distance from p0 to the crossing by means of the x coordinates. If the segment is vertical, use the y coordinates
        // instead, because its direction is then zero in x.
        var isVertical = MathF.Abs(direction.X) < Parallel;
        var toRay = p - p0;
        var positionOnSegment = isVertical
            ? (toRay.Y + v.Y * positionOnRay) / direction.Y
            : (toRay.X + v.X * positionOnRay) / direction.X;
        return positionOnSegment >= 0f && positionOnSegment <= Vector2.Distance(p0, p1);
    }

    /// <summary>
    /// Returns how often a segment crosses a circle, or -1 if the segment has no length. If it crosses the circle, <paramref name="r0"/>
    /// receives the first crossing. If it crosses twice, <paramref name="r1"/> receives the second one.
    /// </summary>
    public static int SegmentIntersectCircle(Vector2 la, Vector2 lb, Vector2 center, float radius, ref Vector2 r0, ref Vector2 r1)
    {
        var segment = lb - la;
        var fromCenter = la - center;
        // A point la + t * segment is on the circle if a * t * t + b * t + c = 0.
        var a = Vector2.Dot(segment, segment);
        var b = 2f * Vector2.Dot(segment, fromCenter);
        var c = Vector2.Dot(fromCenter, fromCenter) - radius * radius;
        if (a == 0f) return -1;

        var discriminant = b * b - 4f * a * c;
        if (discriminant < 0f) return 0;
        if (discriminant == 0f)
        {
            var t = -b / (2f * a);
            r0 = la + segment * t;
            return IsOnSegment(t) ? 1 : 0;
        }

        var root = MathF.Sqrt(discriminant);
        var t1 = (-b - root) / (2f * a);
        var t2 = (-b + root) / (2f * a);
        // The line enters the circle at t1 and leaves it at t2. If the segment starts inside, its first crossing is the one at t2.
        r1 = la + segment * t2;
        r0 = IsOnSegment(t1) ? la + segment * t1 : r1;
        return (IsOnSegment(t1) ? 1 : 0) + (IsOnSegment(t2) ? 1 : 0);

        static bool IsOnSegment(float t) => t >= 0f && t <= 1f;
    }

    /// <summary>
    /// Splits a line of points at a circle, into the pieces outside of it (<paramref name="diff"/>) and those inside
    /// (<paramref name="intersection"/>). The line has to start outside. Returns true when it meets the circle.
    /// </summary>
    public static bool PolygonIntersectCircle(List<Vector2> polygon, Vector2 center, float radius,
        out List<List<Vector2>> diff, out List<List<Vector2>> intersection)
    {
        diff = [];
        intersection = [];
        if (polygon.Count == 0) return false;

        List<Vector2> piece = [polygon[0]];
        // The first point of the line has to be outside of the circle.
        var isInside = false;
        var meetsCircle = false;
        for (var i = 1; i < polygon.Count; i++)
        {
            Vector2 first = default, second = default;
            var crossingCount = SegmentIntersectCircle(polygon[i - 1], polygon[i], center, radius, ref first, ref second);
            if (crossingCount > 0) meetsCircle = true;
            if (crossingCount == 1)
            {
                piece.Add(first);
                (isInside ? intersection : diff).Add(piece);
                piece = [first];
                isInside = !isInside;
            }
            else if (crossingCount == 2)
            {
                // A segment that crosses the circle twice starts and ends outside of it.
                piece.Add(first);
                diff.Add(piece);
                intersection.Add([first, second]);
                piece = [second];
                isInside = false;
            }
            piece.Add(polygon[i]);
        }
        (isInside ? intersection : diff).Add(piece);
        return meetsCircle;
    }

    /// <summary>
    /// Returns the distance from a corner of a polygon to the nearest edge that does not touch this corner, or 0 if there is none. It is
    /// measured along the line that is perpendicular to the given normal, in both directions.
    /// </summary>
    public static float GetRayLengthForPoly(List<Vector2> points, int idx, Vector2 normal)
    {
        var corner = points[idx];
        var direction = Perpendicular(normal);
        var nearest = float.MaxValue;
        // Go around the polygon, from edge to edge. The first edge starts at the corner and the last one ends there, so leave them out.
        for (var step = 2; step < points.Count; step++)
        {
            var start = points[(idx + step - 1) % points.Count];
            var end = points[(idx + step) % points.Count];
            var isEdgeOnBothSides = IsPointLeft(corner, direction, start) != IsPointLeft(corner, direction, end);
            if (!isEdgeOnBothSides) continue;
            // The distance becomes negative if the edge lies in the opposite direction.
            var distance = 0f;
            if (FastRay2Segment2D(corner, direction, start, end - start, ref distance)) nearest = MathF.Min(nearest, MathF.Abs(distance));
        }
        return nearest == float.MaxValue ? 0f : nearest;
    }
}
