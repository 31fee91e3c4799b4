namespace Trelm.Battle;

/// <summary>
/// Marks an object that has to stand on the ground. When a template with marked objects is placed on uneven terrain,
/// <see cref="FollowTerrain"/> moves each of them up or down to the ground.
/// </summary>
public sealed class FollowTerrainComponent : Component
{
    /// <summary>The ground is searched within this distance above and below an object.</summary>
    const float Reach = 10f;

    /// <summary>True when each direct child is also moved to the ground, at its own position.</summary>
    public bool followTerrainInChildren;

    /// <summary>
    /// Moves all objects with an enabled <see cref="FollowTerrainComponent"/> in a hierarchy to the ground. If there is none, the topmost
    /// object itself is moved.
    /// </summary>
    public static void FollowTerrain(GameObject target)
    {
        if (!FollowTerrainRecursively(target)) FollowTerrainSingleObject(target);
    }

    /// <summary>Moves the objects with an enabled <see cref="FollowTerrainComponent"/> in a hierarchy to the ground.</summary>
    /// <returns>True when the hierarchy has such an object.</returns>
    public static bool FollowTerrainRecursively(GameObject? target)
    {
        if (target == null) return false;
        var found = false;
        if (target.Get<FollowTerrainComponent>() is { Enabled: true } marked)
        {
            found = true;
            FollowTerrainSingleObject(target);
            if (marked.followTerrainInChildren)
                foreach (var child in target.Transform.Children) FollowTerrainSingleObject(child.Object);
        }
        foreach (var child in target.Transform.Children) found |= FollowTerrainRecursively(child.Object);
        return found;
    }

    /// <summary>Moves an object up or down to the ground. It stays where it is when there is no ground near.</summary>
    public static void FollowTerrainSingleObject(GameObject? target)
    {
        if (target == null) return;
        var position = target.Transform.Position;
        var downwards = new Ray(position + Vector3.UnitY * Reach, -Vector3.UnitY);
        var isGroundNear = Physics.Raycast(downwards, out var hit, 2f * Reach);
        if (isGroundNear) target.Transform.Position = position with { Y = hit.Point.Y };
    }
}
