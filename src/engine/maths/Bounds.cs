namespace Trelm.Engine;

/// <summary>An axis-aligned box, stored as its centre and half of its size.</summary>
public record struct Bounds(Vector3 Center, Vector3 Extents)
{
    public readonly Vector3 Min => Center - Extents;
    public readonly Vector3 Max => Center + Extents;
    public readonly Vector3 Size => Extents * 2f;

    public static Bounds FromCorners(Vector3 min, Vector3 max) => new((min + max) * 0.5f, (max - min) * 0.5f);

    /// <summary>Returns the smallest box that contains all points, or an empty box when there are none.</summary>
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

    /// <summary>Enlarges this box so that it contains a point.</summary>
    public void Encapsulate(Vector3 point) => this = FromCorners(Vector3.Min(Min, point), Vector3.Max(Max, point));

    /// <summary>Enlarges this box so that it contains another box.</summary>
    public void Encapsulate(in Bounds other) => this = FromCorners(Vector3.Min(Min, other.Min), Vector3.Max(Max, other.Max));

    public readonly bool Contains(Vector3 point)
    {
        var distance = Vector3.Abs(point - Center);
        return distance.X <= Extents.X && distance.Y <= Extents.Y && distance.Z <= Extents.Z;
    }

    /// <summary>Returns true when the ray hits the box. The distance is where the ray enters, or 0 when it starts inside.</summary>
    public readonly bool Intersects(in Ray ray, out float distance)
    {
        // The box is the space between three pairs of parallel planes. For each pair, limit the ray to the part between both planes. The
        // part that remains in the end is inside the box.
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

    /// <summary>Returns the smallest axis-aligned box that contains this box after a matrix has moved, rotated and scaled it.</summary>
    public readonly Bounds Transformed(in Matrix matrix)
    {
        var x = matrix.Direction(new(Extents.X, 0f, 0f));
        var y = matrix.Direction(new(0f, Extents.Y, 0f));
        var z = matrix.Direction(new(0f, 0f, Extents.Z));
        return new(matrix.Point(Center), Vector3.Abs(x) + Vector3.Abs(y) + Vector3.Abs(z));
    }
}
