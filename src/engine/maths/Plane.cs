namespace Trelm.Engine;

/// <summary>All points p with dot(Normal, p) + Distance = 0.</summary>
public readonly record struct Plane(Vector3 Normal, float Distance)
{
    public static Plane Through(Vector3 point, Vector3 normal)
    {
        normal = normal.Normalised();
        return new(normal, -Vector3.Dot(normal, point));
    }

    public float SignedDistance(Vector3 point) => Vector3.Dot(Normal, point) + Distance;

    /// <summary>True when the ray hits the plane, false when it is parallel to the plane or points away from it.</summary>
    public bool Intersects(in Ray ray, out float distance)
    {
        var slope = Vector3.Dot(Normal, ray.Direction);
        distance = slope == 0f ? 0f : -SignedDistance(ray.Origin) / slope;
        return slope != 0f && distance > 0f;
    }
}
