using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>Tests what is in the view of a camera, which is given by the six planes of its frustum.</summary>
public sealed class FrustumIntersect : IIntersectProxy
{
    public Plane[] planes = new Plane[6];

    /// <summary>Not supported, because a rectangle on the ground has no height to compare with the planes.</summary>
    public IntersectResult Intersect(Vector2 min, Vector2 max) =>
        throw new NotSupportedException("The planes of a camera can only be compared with a box. Pass 3D corners instead of 2D ones.");

    public IntersectResult Intersect(Vector3 min, Vector3 max) =>
        (IntersectResult)Utilities.TestPlanesAABBInternalFast(planes, min, max, testIntersection: true);
}
