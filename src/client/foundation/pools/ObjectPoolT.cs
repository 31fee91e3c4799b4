namespace Trelm.Foundation;

/// <summary>A pool that resets each item when it comes back.</summary>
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

/// <summary>The plain pool of an item type whose surplus can be disposed.</summary>
public sealed class ObjectPoolT<T> : ObjectPoolT<T, ObjectPoolT<T>> where T : IReset, IDisposable, new()
{
    public ObjectPoolT() { }
    public ObjectPoolT(int capacity) : base(capacity) { }

    /// <summary>Disposes the latest released items until at most this many are free; the counts stay.</summary>
    public void Purge(int maxCapacity)
    {
        if (maxCapacity < 0 || m_pools is not { } free || free.Count <= maxCapacity) return;
        for (var i = maxCapacity; i < free.Count; i++) free[i].Dispose();
        free.RemoveRange(maxCapacity, free.Count - maxCapacity);
    }
}
