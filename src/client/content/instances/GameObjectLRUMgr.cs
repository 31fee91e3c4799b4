using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Updates the pools that many templates share.</summary>
public sealed class GameObjectLRUMgr : SingletonT<GameObjectLRUMgr>
{
    /// <summary>Number of instances that may be destroyed in one frame. It is divided between all pools.</summary>
    const int MaxDestroyCount = 30;

    /// <summary>Number of instances that each pool may destroy in one frame, even if there are many pools.</summary>
    const int MinDestroyCountPerPool = 2;

    readonly List<LRUObjectPoolI> m_pools = new(4);

    /// <summary>Buffer that the pools use for sorting their instances.</summary>
    readonly SortedArrayT<float, LRUPoolMarker> m_sortedItems = new(static (left, right) => left < right ? -1 : left > right ? 1 : 0, 256);

    public List<LRUObjectPoolI> GetAllPools() => m_pools;

    public void Register(LRUObjectPoolI pool) => m_pools.Add(pool);

    /// <summary>Returns an instance to its pool. Ignores objects that do not come from one of these pools.</summary>
    public static void Release(GameObject go, float delay, bool moveOutOfCamera, bool reparent)
    {
        if (go.Get<LRUPoolMarker>() is { } marker) marker.pool?.Release(marker, delay, moveOutOfCamera, reparent);
    }

    internal void Update()
    {
        var maxDestroyCount = Math.Max(MinDestroyCountPerPool, MaxDestroyCount / Math.Max(1, m_pools.Count));
        for (var i = 0; i < m_pools.Count; i++) m_pools[i].Update(m_sortedItems, maxDestroyCount);
    }

    public override void OnDestroy()
    {
        foreach (var pool in m_pools) pool.DestroyManual();
        m_pools.Clear();
    }
}
