namespace Trelm.Engine;

/// <summary>Finds the colliders that a ray hits. There are only a few colliders, so each of them is tested.</summary>
public static class Physics
{
    /// <summary>Finds the nearest collider that a ray hits, and returns true when there is one.</summary>
    /// <param name="mask">Bit mask of the layers whose colliders count.</param>
    public static bool Raycast(in Ray ray, out RayHit hit, float maxDistance = float.PositiveInfinity, int mask = Layers.All)
    {
        hit = default;
        var nearest = maxDistance;
        foreach (var collider in Collider.All)
        {
            if (!IsOnLayer(collider, mask) || !collider.Hit(ray, out var distance) || distance > nearest) continue;
            // Of several colliders at the same distance, keep the first one.
            if (hit.Collider is not null && distance == nearest) continue;
            nearest = distance;
            hit = new(collider, ray.At(distance), distance);
        }
        return hit.Collider is not null;
    }

    /// <summary>Adds all colliders that a ray hits to a list, in no particular order.</summary>
    public static void RaycastAll(in Ray ray, List<RayHit> hits, float maxDistance = float.PositiveInfinity, int mask = Layers.All)
    {
        foreach (var collider in Collider.All)
        {
            if (!IsOnLayer(collider, mask) || !collider.Hit(ray, out var distance)) continue;
            if (distance <= maxDistance) hits.Add(new(collider, ray.At(distance), distance));
        }
    }

    static bool IsOnLayer(Collider collider, int mask) => (mask & 1 << collider.Object.Layer) != 0;
}
