namespace Trelm.Engine;

/// <summary>An axis-aligned box, stored as its centre and half of its size.</summary>
public record struct Bounds(Vector3 Center, Vector3 Extents)
{
    public readonly Vector3 Min => Center - Extents;
    public readonly Vector3 Max => Center + Extents;
    public readonly Vector3 Size => Extents * 2f;

    public static Bounds FromCorners(Vector3 min, Vector3 max) => new((min + max) * 0.5f, (max - min) * 0.5f);

    public static Bounds Of(ReadOnlySpan<Vector3> points)
    {
        if (points.IsEmpty) return default;
        var min = points[0];
        var max = min;
        foreach (var point in points)
        {
            min = Vector3.Min(min, point);
            max = Vector3.Max(max, point);
        }
        return FromCorners(min, max);
    }

    public void Encapsulate(Vector3 point) => this = FromCorners(Vector3.Min(Min, point), Vector3.Max(Max, point));
    public void Encapsulate(in Bounds other) => this = FromCorners(Vector3.Min(Min, other.Min), Vector3.Max(Max, other.Max));

    public readonly bool Contains(Vector3 point)
    {
        var distance = Vector3.Abs(point - Center);
        return distance.X <= Extents.X && distance.Y <= Extents.Y && distance.Z <= Extents.Z;
    }

    /// <summary>True when the ray hits the box. The distance is where the ray enters, or 0 when it starts inside.</summary>
    public readonly bool Intersects(in Ray ray, out float distance)
    {
        // Cut the ray at the two planes of each axis. What remains between all of them lies inside the box.
        var start = 0f;
        var end = float.PositiveInfinity;
        distance = 0f;
        for (var axis = 0; axis < 3; axis++)
        {
            float origin = ray.Origin[axis], direction = ray.Direction[axis], min = Min[axis], max = Max[axis];
            if (direction == 0f)
            {
                if (origin < min || origin > max) return false;
                continue;
            }
            var distanceToMin = (min - origin) / direction;
            var distanceToMax = (max - origin) / direction;
            start = MathF.Max(start, MathF.Min(distanceToMin, distanceToMax));
            end = MathF.Min(end, MathF.Max(distanceToMin, distanceToMax));
            if (start > end) return false;
        }
        distance = start;
        return true;
    }

    /// <summary>The axis-aligned box around this box after the matrix has moved, turned and scaled it.</summary>
    public readonly Bounds Transformed(in Matrix matrix)
    {
        var x = matrix.Direction(new(Extents.X, 0f, 0f));
        var y = matrix.Direction(new(0f, Extents.Y, 0f));
        var z = matrix.Direction(new(0f, 0f, Extents.Z));
        return new(matrix.Point(Center), Vector3.Abs(x) + Vector3.Abs(y) + Vector3.Abs(z));
    }
}
