namespace Trelm.Engine;

/// <summary>A sphere trigger with its position and radius in this frame, in world units.</summary>
record struct Ball(SphereCollider Collider, Vector3 Center, float Radius)
{
    /// <summary>The smallest x coordinate of the sphere.</summary>
    public readonly float Left => Center.X - Radius;

    /// <summary>The largest x coordinate of the sphere.</summary>
    public readonly float Right => Center.X + Radius;

    public readonly bool Touches(in Ball other)
    {
        var reach = Radius + other.Radius;
        return Vector3.DistanceSquared(Center, other.Center) <= reach * reach;
    }
}
