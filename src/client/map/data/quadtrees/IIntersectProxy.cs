namespace Trelm.Map;

/// <summary>Tests whether something is in view.</summary>
public interface IIntersectProxy
{
    /// <summary>Tests a rectangle on the ground.</summary>
    IntersectResult Intersect(Vector2 min, Vector2 max);

    /// <summary>Tests a box.</summary>
    IntersectResult Intersect(Vector3 min, Vector3 max);
}
