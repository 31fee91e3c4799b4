namespace Trelm.Map;

/// <summary>Tells whether boxes lie in view.</summary>
public interface IIntersectProxy
{
    /// <summary>Of a part of the ground.</summary>
    IntersectResult Intersect(Vector2 min, Vector2 max);

    IntersectResult Intersect(Vector3 min, Vector3 max);
}
