namespace Trelm.Engine;

/// <summary>A box that turns and scales with its object.</summary>
public sealed class BoxCollider : Collider
{
    public Vector3 Center;
    public Vector3 Size = Vector3.One;

    /// <summary>Converts the ray to the space of the object, where the box is parallel to the axes, and tests it there.</summary>
    internal override bool Hit(in Ray ray, out float distance)
    {
        var toLocal = Transform.WorldToLocal;
        var localBounds = new Bounds(Center, Vector3.Abs(Size) * 0.5f);
        // Do not normalise the direction after the conversion to local space. With its changed length, distances along the ray are the same
        // in local space as in the world.
        var localRay = new Ray(toLocal.Point(ray.Origin), toLocal.Direction(ray.Direction));
        // An object with a scale of 0 has no local space. The converted direction is zero then, and the ray cannot hit.
        return localBounds.Intersects(localRay, out distance) && localRay.Direction != Vector3.Zero;
    }
}
