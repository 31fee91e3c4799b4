namespace Trelm.Engine;

/// <summary>A sphere trigger with its position and radius in this frame, in world units.</summary>
record struct Ball(SphereCollider Collider, Vector3 Center, float Radius)
{
    public readonly float Left => Center.X - Radius;
    public readonly float Right => Center.X + Radius;

    public readonly bool Touches(in Ball other)
    {
        var reach = Radius + other.Radius;
        return Vector3.DistanceSquared(Center, other.Center) <= reach * reach;
    }
}
