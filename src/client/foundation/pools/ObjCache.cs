namespace Trelm.Foundation;

/// <summary>Recycles plain objects by type, so that the per-frame paths allocate nothing.</summary>
/// <remarks>Nothing is reset on the way: who pushes clears containers, who gets fills every field. An object is pushed once.</remarks>
public sealed class ObjCache
{
    public Dictionary<Type, PoolBase> pools { get; } = [];

    public T Get<T>() where T : class => PoolOf<T>().Get();

    /// <summary>Files the object under the type named by the call, which may be a base of its own; null is ignored.</summary>
    public void Push<T>(T? obj) where T : class
    {
        if (obj is not null) PoolOf<T>().Push(obj);
    }

    /// <summary>Gives a type its own factory and reset action; fails once the type has a pool.</summary>
    public void RegisterCustomObjPool<T>(ObjPool<T> pool) where T : class => pools.Add(typeof(T), pool);

    /// <summary>Drops every pool and the free objects in it.</summary>
    public void Reset() => pools.Clear();

    public static T CreateInst<T>() where T : class => Activator.CreateInstance<T>();

    ObjPool<T> PoolOf<T>() where T : class
    {
        if (pools.TryGetValue(typeof(T), out var pool)) return (ObjPool<T>)pool;
        var made = new ObjPool<T>(CreateInst<T>);
        pools.Add(typeof(T), made);
        return made;
    }
}
