namespace Trelm.Foundation;

/// <summary>A pool that resets each item when it is released.</summary>
public class ObjectPoolT<T, P> : ObjectPoolBaseT<T, P> where T : IReset, new() where P : ObjectPoolT<T, P>, new()
{
    public ObjectPoolT() { }
    public ObjectPoolT(int capacity) : base(capacity) { }

    public override void Release(T item)
    {
        item.Reset();
        base.Release(item);
    }
}

/// <summary>A pool for item types that need no pool class of their own. Unused items can be disposed.</summary>
public sealed class ObjectPoolT<T> : ObjectPoolT<T, ObjectPoolT<T>> where T : IReset, IDisposable, new()
{
    public ObjectPoolT() { }
    public ObjectPoolT(int capacity) : base(capacity) { }

    /// <summary>
    /// Disposes the items that were released last, until at most <paramref name="maxCapacity"/> unused ones are left. The disposed items
    /// still count in <see cref="PoolBase.totalCount"/> and <see cref="PoolBase.freeCount"/>.
    /// </summary>
    public void Purge(int maxCapacity)
    {
        if (m_pools is null || maxCapacity < 0) return;
        if (m_pools.Count <= maxCapacity) return;
        for (var i = maxCapacity; i < m_pools.Count; i++) m_pools[i].Dispose();
        m_pools.RemoveRange(maxCapacity, m_pools.Count - maxCapacity);
    }
}
