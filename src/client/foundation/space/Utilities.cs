using System.Diagnostics;

namespace Trelm.Foundation;

/// <summary>Calculates the planes that limit a camera's view, and tests boxes against them.</summary>
[Exposed, ScriptName("MovrinTech.Utilities")]
public static class Utilities
{
    /// <summary>Order of the planes that limit a view.</summary>
    [Exposed]
    public enum EPlaneSide { Left = 0, Right = 1, Bottom = 2, Top = 3, Near = 4, Far = 5 }

    /// <summary>Position of a box relative to a set of planes.</summary>
    [Exposed]
    public enum TestPlanesResults { Inside = 0, Intersect = 1, Outside = 2 }

    /// <summary>
    /// Returns the six planes that limit the view of a world-to-clip matrix. Points inside the view have a positive distance to each.
    /// </summary>
    /// <param name="outPlanes">
    /// Array that is filled and returned. Scripts have to read the returned one, because their table is copied for the call.
    /// </param>
    public static Plane[] CalculateFrustumPlanes(in Matrix worldToProjectionMatrix, Plane[]? outPlanes = null)
    {
        outPlanes ??= new Plane[6];
        var w = worldToProjectionMatrix.GetRow(3);
        for (var axis = 0; axis < 3; axis++)
        {
            // In clip space, the view goes from -w to w on each axis.
            var row = worldToProjectionMatrix.GetRow(axis);
            outPlanes[axis * 2] = Normalised(w + row);
            outPlanes[axis * 2 + 1] = Normalised(w - row);
        }
        return outPlanes;
    }

    /// <summary>Returns the six planes that limit the view of a camera.</summary>
    /// <inheritdoc cref="CalculateFrustumPlanes(in Matrix, Plane[])"/>
    public static Plane[] CalculateFrustumPlanes(Camera camera, Plane[]? outPlanes = null) =>
        CalculateFrustumPlanes(camera.Projection * camera.WorldToCamera, outPlanes);

    public static Plane[] CalculateFrustumPlanesByCam(Camera camera) => CalculateFrustumPlanes(camera);

    public static TestPlanesResults TestPlanesAABBInternalFast(Plane[] planes, in Bounds bounds, bool testIntersection = false) =>
        TestPlanesAABBInternalFast(planes, bounds.Min, bounds.Max, testIntersection);

    /// <summary>
    /// Tests a box against a set of planes. The result is Outside if the box is completely behind one of the planes. Intersect is only
    /// returned if <paramref name="testIntersection"/> is set; otherwise a box that is partly inside counts as Inside.
    /// </summary>
    public static TestPlanesResults TestPlanesAABBInternalFast(
        Plane[] planes, Vector3 boundsMin, Vector3 boundsMax, bool testIntersection = false)
    {
        var result = TestPlanesResults.Inside;
        foreach (ref readonly var plane in planes.AsSpan())
        {
            // The box is completely behind the plane if even the corner that is farthest in front is behind it.
            var innermostCorner = Corner(plane.Normal, boundsMin, boundsMax);
            if (plane.SignedDistance(innermostCorner) < 0f) return TestPlanesResults.Outside;
            if (!testIntersection) continue;
            var outermostCorner = Corner(plane.Normal, boundsMax, boundsMin);
            if (plane.SignedDistance(outermostCorner) <= 0f) result = TestPlanesResults.Intersect;
        }
        return result;
    }

    /// <summary>Writes a text to the log, in debug builds only.</summary>
    [Conditional("DEBUG")]
    public static void Print(string? str) => Log.Info(str ?? "");

    /// <summary>
    /// Returns the corner of a box that takes each coordinate from <paramref name="negative"/> where the normal is negative on this axis,
    /// and from <paramref name="positive"/> otherwise.
    /// </summary>
    static Vector3 Corner(Vector3 normal, Vector3 negative, Vector3 positive) => new(
        normal.X < 0f ? negative.X : positive.X,
        normal.Y < 0f ? negative.Y : positive.Y,
        normal.Z < 0f ? negative.Z : positive.Z);

    /// <summary>Creates a plane from its four coefficients, and scales it so that its normal has the length 1.</summary>
    static Plane Normalised(Vector4 plane)
    {
        Vector3 normal = new(plane.X, plane.Y, plane.Z);
        var length = normal.Length();
        return new(normal / length, plane.W / length);
    }
}
