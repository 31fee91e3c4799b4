namespace Trelm.Engine;

/// <summary>A plane, which consists of all points p with dot(Normal, p) + Distance = 0.</summary>
public readonly record struct Plane(Vector3 Normal, float Distance)
{
    /// <summary>Returns the plane through a point that is perpendicular to a direction.</summary>
    public static Plane Through(Vector3 point, Vector3 normal)
    {
        normal = normal.Normalised();
        return new(normal, -Vector3.Dot(normal, point));
    }

    /// <summary>Returns the distance of a point from the plane. It is negative on the side away from the normal.</summary>
    public float SignedDistance(Vector3 point) => Vector3.Dot(Normal, point) + Distance;

    /// <summary>Returns true when the ray hits the plane, false when it is parallel to the plane or points away from it.</summary>
    public bool Intersects(in Ray ray, out float distance)
    {
        // How much the signed distance from the plane changes with each unit along the ray. A parallel ray always keeps its distance.
        var changePerUnit = Vector3.Dot(Normal, ray.Direction);
        distance = changePerUnit == 0f ? 0f : -SignedDistance(ray.Origin) / changePerUnit;
        return changePerUnit != 0f && distance > 0f;
    }
}
