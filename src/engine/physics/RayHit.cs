namespace Trelm.Engine;

/// <summary>A collider that a ray has hit, with the point and the distance from the start of the ray.</summary>
public readonly record struct RayHit(Collider Collider, Vector3 Point, float Distance)
{
    public GameObject Object => Collider.Object;
}
