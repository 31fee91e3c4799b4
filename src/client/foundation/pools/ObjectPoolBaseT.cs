namespace Trelm.Foundation;

/// <summary>
/// Base of pools that keep unused items for later use. Each pool class has one instance for the whole program. For the main thread only.
/// </summary>
public class ObjectPoolBaseT<T, P> : PoolBase where T : new() where P : ObjectPoolBaseT<T, P>, new()
{
    static P? instance;

    static ObjectPoolBaseT() => App.RunEnded += Destroy;

    /// <summary>The unused items. The one that was released last is used first. Without this list, released items are dropped.</summary>
    protected List<T>? m_pools;

    public ObjectPoolBaseT() { }
    public ObjectPoolBaseT(int capacity) => Init(capacity);

    public static P Instance => instance ??= new P();

    /// <summary>Removes the shared instance with all its unused items. The next use creates a new one.</summary>
    public static void Destroy()
    {
        instance?.Dispose();
        instance = null;
    }

    /// <summary>Number of unused items.</summary>
    public int Count => m_pools?.Count ?? 0;

    /// <summary>Fills the pool with new items. Does nothing if the pool already has this capacity.</summary>
    public void Init(int capacity)
    {
        if (m_pools?.Capacity == capacity) return;
        m_pools = new(capacity);
        while (m_pools.Count < capacity) m_pools.Add(Create());
        totalCount = capacity;
        freeCount = capacity;
    }

    public virtual T Create() => new();

    /// <summary>Returns the item that was released last, or creates one if the pool is empty.</summary>
    public T Get()
    {
        if (m_pools is null || m_pools.Count == 0)
        {
            totalCount++;
            return Create();
        }
        var item = m_pools[^1];
        m_pools.RemoveAt(m_pools.Count - 1);
        freeCount--;
        return item;
    }

    public virtual void Release(T item)
    {
        m_pools?.Add(item);
        freeCount++;
    }

    public override void Dispose()
    {
        base.Dispose();
        m_pools = null;
    }
}
