namespace Trelm.Foundation;

/// <summary>A list in which pools can be registered. The client itself registers none.</summary>
public sealed class ObjectPoolTManager : SingletonT<ObjectPoolTManager>
{
    readonly List<PoolBase> known = new(16);

    public IReadOnlyList<PoolBase> pools => known;

    public void AddPool(PoolBase pool) => known.Add(pool);
    public void RemovePool(PoolBase pool) => known.Remove(pool);
}
