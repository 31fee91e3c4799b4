namespace Trelm.Engine;

/// <summary>What a ray has met, and where.</summary>
public readonly record struct RayHit(Collider Collider, Vector3 Point, float Distance)
{
    public GameObject Object => Collider.Object;
}
