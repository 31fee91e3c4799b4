namespace Trelm.Battle;

/// <summary>Marks what stands on the ground wherever it is put.</summary>
public sealed class FollowTerrainComponent : Component
{
    /// <summary>The ground is looked for so far above and below an object.</summary>
    const float Reach = 10f;

    /// <summary>The direct children are dropped too, each on its own.</summary>
    public bool followTerrainInChildren;

    /// <summary>Drops what is marked in an object, or the object itself where nothing is.</summary>
    public static void FollowTerrain(GameObject target)
    {
        if (!FollowTerrainRecursively(target)) FollowTerrainSingleObject(target);
    }

    /// <returns>Whether anything is marked.</returns>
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

    /// <summary>Where there is no ground near, it stays.</summary>
    public static void FollowTerrainSingleObject(GameObject? target)
    {
        if (target == null) return;
        var place = target.Transform.Position;
        if (Physics.Raycast(new Ray(place + Vector3.UnitY * Reach, -Vector3.UnitY), out var hit, 2f * Reach)) target.Transform.Position = place with { Y = hit.Point.Y };
    }
}
