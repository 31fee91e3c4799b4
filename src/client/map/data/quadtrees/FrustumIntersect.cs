using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>The view as a camera's six planes.</summary>
public sealed class FrustumIntersect : IIntersectProxy
{
    public Plane[] planes = new Plane[6];

    /// <summary>A part of the ground has no height by which planes could be asked.</summary>
    public IntersectResult Intersect(Vector2 min, Vector2 max) => throw new NotSupportedException("A camera's planes are asked with boxes that have a height.");

    public IntersectResult Intersect(Vector3 min, Vector3 max) => (IntersectResult)Utilities.TestPlanesAABBInternalFast(planes, min, max, testIntersection: true);
}
