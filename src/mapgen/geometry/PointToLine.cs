namespace Trelm.MapGen;

/// <summary>A line on the ground, and how points lie to it.</summary>
public sealed class PointToLine(Vector3 start, Vector3 end)
{
    public Vector3 PointForPointToABLine(Vector3 point) => PointForPointToABLine(point, start, end);

    /// <summary>The point of a segment that is nearest on the ground.</summary>
    public static Vector3 PointForPointToABLine(Vector3 point, Vector3 a, Vector3 b)
    {
        Vector2 from = new(a.X, a.Z), way = new Vector2(b.X, b.Z) - from;
        var length = way.LengthSquared();
        var share = length == 0f ? 0f : Math.Clamp(Vector2.Dot(new Vector2(point.X, point.Z) - from, way) / length, 0f, 1f);
        var nearest = from + way * share;
        return new(nearest.X, 0f, nearest.Y);
    }

    /// <summary>How far a point is, in space, from the endless line through two others.</summary>
    public static float DisPointToLine(Vector3 point, Vector3 linePoint1, Vector3 linePoint2)
    {
        var way = point - linePoint1;
        var along = Vector3.Dot(way, (linePoint2 - linePoint1).Normalised());
        // on the line, rounding can leave less than nothing
        return MathF.Sqrt(MathF.Max(0f, way.LengthSquared() - along * along));
    }
}
