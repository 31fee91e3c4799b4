namespace Trelm.MapGen;

/// <summary>Finds the nearest point on a line, and the distance from it. An instance stands for a line segment on the ground.</summary>
public sealed class PointToLine(Vector3 start, Vector3 end)
{
    /// <summary>Returns the point of this line segment that is nearest to another point. All heights are ignored.</summary>
    public Vector3 PointForPointToABLine(Vector3 point) => PointForPointToABLine(point, start, end);

    /// <summary>
    /// Returns the point of the segment from a to b that is nearest to another point. All heights are ignored, and that of the result is 0.
    /// </summary>
    public static Vector3 PointForPointToABLine(Vector3 point, Vector3 a, Vector3 b)
    {
        Vector2 start = new(a.X, a.Z), segment = new Vector2(b.X, b.Z) - start;
        var squaredLength = segment.LengthSquared();
        if (squaredLength == 0f) return new(start.X, 0f, start.Y);
        // Project the point onto the line. The position is 0 at the start of the segment and 1 at its end.
        var position = Vector2.Dot(new Vector2(point.X, point.Z) - start, segment) / squaredLength;
        var nearest = start + segment * Math.Clamp(position, 0f, 1f);
        return new(nearest.X, 0f, nearest.Y);
    }

    /// <summary>Returns the distance in space between a point and the infinite line through two other points.</summary>
    public static float DisPointToLine(Vector3 point, Vector3 linePoint1, Vector3 linePoint2)
    {
        // The point, its projection onto the line and linePoint1 form a right triangle, so the distance follows from the other two sides.
        var toPoint = point - linePoint1;
        var along = Vector3.Dot(toPoint, (linePoint2 - linePoint1).Normalised());
        // For a point on the line, rounding can make the difference negative. Limit it to 0, because a negative number has no square root.
        return MathF.Sqrt(MathF.Max(0f, toPoint.LengthSquared() - along * along));
    }
}
