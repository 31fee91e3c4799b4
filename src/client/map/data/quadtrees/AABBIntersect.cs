using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>Tests what is in view, where the view is a rectangle on the ground.</summary>
public sealed class AABBIntersect : IIntersectProxy
{
    public Vector2 boundsMin, boundsMax;

    public IntersectResult Intersect(Vector2 min, Vector2 max) =>
        (IntersectResult)(1 - MathUtils.AABBIntersect(boundsMin, boundsMax, min, max));

    public IntersectResult Intersect(Vector3 min, Vector3 max) => Intersect(min.XZ(), max.XZ());
}
