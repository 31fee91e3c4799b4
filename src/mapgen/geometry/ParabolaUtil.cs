namespace Trelm.MapGen;

/// <summary>Computes a smooth curve that passes through given points (a Catmull-Rom spline).</summary>
public static class ParabolaUtil
{
    /// <summary>Returns points along the curve: <paramref name="pointsPerPoint"/> for each given point, and one at the end.</summary>
    public static Vector3[] PointList(IReadOnlyList<Vector3> path, int pointsPerPoint)
    {
        var controls = PathControlPointGenerator(path);
        var points = new Vector3[pointsPerPoint * path.Count + 1];
        for (var i = 0; i < points.Length; i++) points[i] = Interp(controls, (float)i / (points.Length - 1));
        return points;
    }

    /// <summary>
    /// Adds the two control points that the curve needs before its first and after its last point. In a closed path, these are the
    /// neighbours on the other side of the joint. In an open path, the neighbour of each end is mirrored at this end.
    /// </summary>
    public static Vector3[] PathControlPointGenerator(IReadOnlyList<Vector3> path) =>
        path[0] == path[^1] ? [path[^2], .. path, path[1]] : [path[0] * 2f - path[1], .. path, path[^1] * 2f - path[^2]];

    /// <summary>Returns a point on the curve.</summary>
    /// <param name="controls">The points on the curve, with the two additional control points.</param>
    /// <param name="t">Position along the curve, from 0 at its beginning to 1 at its end.</param>
    public static Vector3 Interp(ReadOnlySpan<Vector3> controls, float t)
    {
        // Find the section of the curve, between the controls i + 1 and i + 2, and the position u in this section from 0 to 1.
        var sections = controls.Length - 3;
        var i = Math.Min((int)MathF.Floor(t * sections), sections - 1);
        var u = t * sections - i;

        // The Catmull-Rom formula blends the four controls around the section.
        Vector3 a = controls[i], b = controls[i + 1], c = controls[i + 2], d = controls[i + 3];
        return 0.5f * ((-a + 3f * b - 3f * c + d) * (u * u * u) + (2f * a - 5f * b + 4f * c - d) * (u * u) + (c - a) * u + 2f * b);
    }
}
