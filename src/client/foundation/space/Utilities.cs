using System.Diagnostics;

namespace Trelm.Foundation;

/// <summary>The planes of a view and how boxes lie to them.</summary>
[Exposed, ScriptName("MovrinTech.Utilities")]
public static class Utilities
{
    /// <summary>The order of a view's planes.</summary>
    [Exposed]
    public enum EPlaneSide { Left = 0, Right = 1, Bottom = 2, Top = 3, Near = 4, Far = 5 }

    /// <summary>How a box lies to a set of planes.</summary>
    [Exposed]
    public enum TestPlanesResults { Inside = 0, Intersect = 1, Outside = 2 }

    /// <summary>The six planes of a world-to-clip matrix; their inner sides are positive.</summary>
    /// <param name="outPlanes">Filled and given back; scripts, whose tables are copied, read the result.</param>
    public static Plane[] CalculateFrustumPlanes(in Matrix worldToProjectionMatrix, Plane[]? outPlanes = null)
    {
        outPlanes ??= new Plane[6];
        var w = worldToProjectionMatrix.GetRow(3);
        for (var axis = 0; axis < 3; axis++)
        {
            var row = worldToProjectionMatrix.GetRow(axis);
            outPlanes[axis * 2] = Normalised(w + row);
            outPlanes[axis * 2 + 1] = Normalised(w - row);
        }
        return outPlanes;
    }

    /// <summary>The six planes of what a camera sees.</summary>
    /// <inheritdoc cref="CalculateFrustumPlanes(in Matrix, Plane[])"/>
    public static Plane[] CalculateFrustumPlanes(Camera camera, Plane[]? outPlanes = null) =>
        CalculateFrustumPlanes(camera.Projection * camera.WorldToCamera, outPlanes);

    public static Plane[] CalculateFrustumPlanesByCam(Camera camera) => CalculateFrustumPlanes(camera);

    public static TestPlanesResults TestPlanesAABBInternalFast(Plane[] planes, in Bounds bounds, bool testIntersection = false) =>
        TestPlanesAABBInternalFast(planes, bounds.Min, bounds.Max, testIntersection);

    /// <summary>Tells Intersect from Inside only where that is asked for.</summary>
    public static TestPlanesResults TestPlanesAABBInternalFast(Plane[] planes, Vector3 boundsMin, Vector3 boundsMax, bool testIntersection = false)
    {
        var result = TestPlanesResults.Inside;
        foreach (ref readonly var plane in planes.AsSpan())
        {
            var normal = plane.Normal;
            if (plane.SignedDistance(Corner(normal, boundsMin, boundsMax)) < 0f) return TestPlanesResults.Outside;
            if (testIntersection && plane.SignedDistance(Corner(normal, boundsMax, boundsMin)) <= 0f) result = TestPlanesResults.Intersect;
        }
        return result;
    }

    /// <summary>Logs in a debug build only.</summary>
    [Conditional("DEBUG")]
    public static void Print(string? str) => Log.Info(str ?? "");

    /// <summary>The corner with a coordinate of the first point where the normal is negative, else of the second.</summary>
    static Vector3 Corner(Vector3 normal, Vector3 negative, Vector3 positive) => new(
        normal.X < 0f ? negative.X : positive.X,
        normal.Y < 0f ? negative.Y : positive.Y,
        normal.Z < 0f ? negative.Z : positive.Z);

    static Plane Normalised(Vector4 plane)
    {
        Vector3 normal = new(plane.X, plane.Y, plane.Z);
        var length = normal.Length();
        return new(normal / length, plane.W / length);
    }
}
