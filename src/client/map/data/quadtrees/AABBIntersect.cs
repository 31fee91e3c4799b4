using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>Tests what is in view, where the view is a rectangle on the ground.</summary>
public sealed class AABBIntersect : IIntersectProxy
{
    public Vector2 boundsMin, boundsMax;

    // AABBIntersect() returns 1 for a rectangle inside of the view, 0 for one that is partly in view, and -1 outside. The values of
    // IntersectResult for these cases are 0, 1 and 2.
    public IntersectResult Intersect(Vector2 min, Vector2 max) =>
        (IntersectResult)(1 - MathUtils.AABBIntersect(boundsMin, boundsMax, min, max));

    public IntersectResult Intersect(Vector3 min, Vector3 max) => Intersect(min.XZ(), max.XZ());
}
