namespace Trelm.Foundation;

/// <summary>A list of pools, to which any pool can be added.</summary>
public sealed class ObjectPoolTManager : SingletonT<ObjectPoolTManager>
{
    readonly List<PoolBase> known = new(16);

    public IReadOnlyList<PoolBase> pools => known;

    public void AddPool(PoolBase pool) => known.Add(pool);
    public void RemovePool(PoolBase pool) => known.Remove(pool);
}
