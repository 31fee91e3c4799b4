using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Holds the pools that belong to a single template each.</summary>
public sealed class GameObjectPoolMgr : SingletonT<GameObjectPoolMgr>
{
    /// <summary>Number of instances that may be destroyed in one frame. It is divided between all pools.</summary>
    const int MaxDestroyCount = 30;

    /// <summary>Number of instances that each pool may destroy in one frame, even if there are many pools.</summary>
    const int MinDestroyCountPerPool = 2;

    readonly Dictionary<GameObject, GameObjectPool> m_pools = new(4);

    public Dictionary<GameObject, GameObjectPool> GetAllPools() => m_pools;

    public GameObjectPool? GetPool(GameObject proto) => m_pools.GetValueOrDefault(proto);

    /// <summary>Returns the pool of a template and creates it if necessary. The settings of an existing pool do not change.</summary>
    public GameObjectPool CreatePool(GameObject proto, float itemActiveTime, int maxSize, int categoryId)
    {
        if (m_pools.TryGetValue(proto, out var pool)) return pool;
        pool = new() { categoryId = categoryId };
        pool.InitPool(proto, itemActiveTime, maxSize);
        m_pools.Add(proto, pool);
        return pool;
    }

    /// <summary>Returns an instance to its pool. Ignores objects that do not come from one of these pools.</summary>
    public static void Release(GameObject go, float delay, bool moveOutOfCamera, bool reparent)
    {
        if (go.Get<GameObjectPoolMarker>() is { } marker) marker.pool?.Release(marker, delay, moveOutOfCamera, reparent);
    }

    /// <summary>Destroys some idle instances, and removes pools that have had no instances for a while.</summary>
    internal void Update()
    {
        var now = Clock.GameTime;
        var maxDestroyCount = Math.Max(MinDestroyCountPerPool, MaxDestroyCount / Math.Max(1, m_pools.Count));
        foreach (var (template, pool) in m_pools)
        {
            pool.Update(now, maxDestroyCount);
            if (!IsExpired(pool, now)) continue;
            pool.DeinitPool();
            m_pools.Remove(template);       // A dictionary allows this inside a loop.
        }
    }

    /// <summary>Returns true when a pool has had no instances for so long that it can be removed.</summary>
    static bool IsExpired(GameObjectPool pool, float now)
    {
        var isEmpty = pool.refCount == 1 && pool.totalItemCount <= 0;
        if (!isEmpty || ResourcesMgr.poolDeinitTime <= 0f) return false;
        return now - pool.lastAccessTime > ResourcesMgr.poolDeinitTime;
    }

    public override void OnDestroy()
    {
        foreach (var pool in m_pools.Values) pool.DeinitPool();
        m_pools.Clear();
    }
}
