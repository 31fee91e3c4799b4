namespace Trelm.Foundation;

/// <summary>The pools that want to be known in one place.</summary>
public sealed class ObjectPoolTManager : SingletonT<ObjectPoolTManager>
{
    readonly List<PoolBase> known = new(16);

    public IReadOnlyList<PoolBase> pools => known;

    public void AddPool(PoolBase pool) => known.Add(pool);
    public void RemovePool(PoolBase pool) => known.Remove(pool);
}
