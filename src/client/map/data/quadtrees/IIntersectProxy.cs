namespace Trelm.Map;

/// <summary>Tests whether something is in view.</summary>
public interface IIntersectProxy
{
    /// <summary>Tells whether a rectangle on the ground is completely, partly or not in view.</summary>
    IntersectResult Intersect(Vector2 min, Vector2 max);

    /// <summary>Tells whether a box is completely, partly or not in view.</summary>
    IntersectResult Intersect(Vector3 min, Vector3 max);
}
